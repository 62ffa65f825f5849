/** The member of an enum whose value is exactly this text. */
export function lookUp<T extends string>(members: Record<string, T>, text: unknown): T | undefined {
  return Object.values(members).find((value) => value === text);
}
