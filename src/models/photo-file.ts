/** The address of a picture ends with the time at which it was taken. */
const withoutTime = (url: string) => url.split('?')[0];

export const isSameFile = (a: string, b: string) => withoutTime(a) === withoutTime(b);

/** In a browser, the address of a picture has no file extension. */
export function fileNameOf(url: string): string {
  const name = withoutTime(url).split('/').pop()!;
  return name.includes('.') ? name : `${name}.jpg`;
}
