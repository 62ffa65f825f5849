/** An address carries the time of the picture behind its file. */
const withoutTime = (url: string) => url.split('?')[0];

export const isSameFile = (a: string, b: string) => withoutTime(a) === withoutTime(b);

/** A picture in a browser has an address without a file's ending. */
export function fileNameOf(url: string): string {
  const name = withoutTime(url).split('/').pop()!;
  return name.includes('.') ? name : `${name}.jpg`;
}
