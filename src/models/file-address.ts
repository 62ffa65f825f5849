/** Where the organisation serves a file that is attached to one of its records. */
export function fileAddress(siteUrl: string | undefined, fileId: string): string {
  return `${siteUrl ?? ''}/servlet/servlet.FileDownload?file=${encodeURIComponent(fileId)}`;
}
