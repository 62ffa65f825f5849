/** The kinds of record a discussion belongs to, as replies name them; a new discussion names them otherwise. */
export enum DiscussionRelatedObjectType {
  TYPE_JOB = 'job',
  TYPE_QUOTE = 'quote',
  TYPE_WEB_ORDER = 'web_order',
  TYPE_SALES_ORDER = 'sales_Order',
}
