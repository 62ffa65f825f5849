/**
 * The two sort directions, each with its own name as text value.
 */
export enum SortDirection {
  ASC = 'ASC',
  DESC = 'DESC',
}
