/** Lightens or darkens six hexadecimal digits by a percentage of the full channel. */
export function lightenDarkenColor(color: string, percent: number): string {
  const amount = Math.round(percent * 2.55);
  return channels(color)
    .map((channel) => Math.min(255, Math.max(0, channel + amount)))
    .map((channel) => channel.toString(16).padStart(2, '0'))
    .join('');
}

/** Three or six hexadecimal digits, with or without "#", as a colour text with transparency. */
export function hexAlphaToRgba(color: string, alpha: number): string {
  return `rgba(${channels(color).join(', ')}, ${alpha})`;
}

export function channels(color: string): number[] {
  const digits = color.replace('#', '');
  const six = digits.length === 3 ? digits.replace(/./g, '$&$&') : digits;
  return [0, 2, 4].map((at) => parseInt(six.slice(at, at + 2), 16));
}

/** Whether white around it or on it is hard to see. False for what isn't six hexadecimal digits. */
export function isLightColor(color: string): boolean {
  const [red, green, blue] = channels(color);
  return /^#?[0-9a-f]{6}$/i.test(color) && 299 * red + 587 * green + 114 * blue > 200_000;
}
