/** The two taps of one that was meant to be single come faster than this, and no further apart. */
const LONGEST_PAUSE = 500;
const FARTHEST = 30;

/** A page can lie under the finger before the second tap, and in its footer the submission of what led there. */
const places = '.ion-page, ion-footer, ion-modal, ion-alert, ion-action-sheet, ion-popover';
const pressable = 'button, ion-button, a, label, ion-toast';
const fields = 'input, textarea, select';
/** In these, quick taps are meant one by one. */
const counting = 'number-selector, .keypad, textarea, select, input:not([type=checkbox], [type=radio])';

interface Press {
  /** Which touch of the screen it was: a label passes its tap on to its field, as another click. */
  touch: number;
  at: MouseEvent;
  place: Element | null;
  counter: Element | null;
  /** None where the finger has missed: then the next tap is the one that is meant. */
  button: Element | null;
  box?: DOMRect;
}

/**
 * The second of two quick taps is meant for what the first one hit, which has heeded that one: it must neither submit
 * twice nor press what has come under the finger meanwhile, be it a question, another page or the next row of a list.
 */
export function dropSecondTaps(): void {
  let last: Press | undefined;
  let touches = 0;
  let isTouch = false;
  window.addEventListener(
    'pointerdown',
    ({ pointerType }) => {
      touches++;
      isTouch = pointerType === 'touch';
    },
    true,
  );
  window.addEventListener(
    'click',
    (event) => {
      if (!event.isTrusted || !(event.target instanceof Element)) return; // such as for a download
      if (last?.touch === touches) return;
      const button = event.target.closest(pressable) ?? event.target.closest(fields);
      const press = {
        touch: touches,
        at: event,
        place: event.target.closest(places),
        counter: event.target.closest(counting),
        button,
        box: button?.getBoundingClientRect(),
      };
      const isQuick = isTouch || event.detail > 1; // a mouse counts its clicks itself
      if (last && isQuick && isSecond(last, press)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else last = press;
    },
    true,
  );
}

function isSecond(first: Press, { at, place, counter, button }: Press): boolean {
  const isNear = Math.hypot(at.clientX - first.at.clientX, at.clientY - first.at.clientY) < FARTHEST;
  if (!isNear || at.timeStamp - first.at.timeStamp > LONGEST_PAUSE) return false;
  if (place !== first.place) return true;
  if (counter && counter === first.counter) return false;
  if (!first.button || !first.box) return false;
  if (button === first.button) return true;
  // Another button is meant only if it has been there, beside the first.
  const { left, right, top, bottom } = first.box;
  const isOverFirst = at.clientX > left && at.clientX < right && at.clientY > top && at.clientY < bottom;
  const now = first.button.getBoundingClientRect();
  return isOverFirst || Math.hypot(now.left - left, now.top - top) > 1;
}
