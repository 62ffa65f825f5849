/** Where the organisation serves a file that is attached to one of its records. For a picture, use `<img attached>`. */
export function fileAddress(siteUrl: string | undefined, fileId: string): string {
  return `${siteUrl ?? ''}/servlet/servlet.FileDownload?file=${encodeURIComponent(fileId)}`;
}

/** The id of the file that such an address leads to. */
export function fileIdIn(address: string): string | undefined {
  return /\/servlet\.FileDownload\?(?:.*&)?file=(\w+)/.exec(address)?.[1];
}
