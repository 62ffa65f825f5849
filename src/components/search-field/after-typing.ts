import { effect, signal } from '@angular/core';
import type { Signal } from '@angular/core';

/**
 * What is typed, once the user has paused for so many milliseconds; an emptied field counts at once. Blanks around a
 * word are left out, since keyboards add them.
 */
export function afterTyping(typed: Signal<string>, pause: number): Signal<string> {
  const term = signal(typed());
  effect((onCleanup) => {
    const text = typed();
    const pass = setTimeout(() => term.set(text.trim() || text), text ? pause : 0);
    onCleanup(() => clearTimeout(pass));
  });
  return term.asReadonly();
}
