import { FASTEST_ON_PURPOSE } from '../services/under-finger';

/** The second of two quick taps is no further from the first, in pixels. */
const FARTHEST = 30;
/** Until then, nobody has seen what the first tap has brought under the finger. */
const UNSEEN = 500;

/** One of these can have opened under the finger, with the submission of what led there. */
const places = '.ion-page, ion-modal, ion-alert, ion-action-sheet, ion-popover';
const pressable = 'button, ion-button, a, label, ion-toast';
const fields = 'input, textarea, select';
/** In these, quick taps are meant one by one. */
const counting = 'number-selector, .keypad, textarea, select, input:not([type=checkbox], [type=radio])';
/** Back, or on a first page Close. */
const wayBack = 'ion-header [slot=start]';

interface Press {
  /** Which touch of the screen it was: a label passes its tap on to its field, as another click. */
  touch: number;
  at: MouseEvent;
  place: Element;
  counter: Element | null;
  isBack: boolean;
  /** None where the finger has missed. */
  button: Element | null;
  box?: DOMRect;
}

/**
 * The second of two quick taps presses neither the same again nor what has come under the finger since, be it a
 * question, another page or the next row of a list. Steppers and fields take each tap, and Back each that comes no
 * faster than people tap on purpose. After a miss, the next tap is the one that is meant. What else drops second
 * presses stands in docs/design.md: "Users are quicker than the line".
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
  // The second half of a double tap on Back lands on the Back of the page that comes, and would take the focus there.
  window.addEventListener(
    'mousedown',
    (event) => {
      const isAfterBack = last?.isBack && event.timeStamp - last.at.timeStamp < FASTEST_ON_PURPOSE;
      if (isAfterBack && event.target instanceof Element && event.target.closest(wayBack)) event.preventDefault();
    },
    true,
  );
  window.addEventListener(
    'click',
    (event) => {
      if (!event.isTrusted || !(event.target instanceof Element)) return; // such as for a download
      if (!event.detail) return; // by a key
      // The touch alone doesn't tell: a busy phone reports two of them before the first one's click.
      const label = last?.touch === touches && last.button;
      if (label instanceof HTMLLabelElement && label.control === event.target) return;
      const button = event.target.closest(pressable) ?? event.target.closest(fields);
      const press = {
        touch: touches,
        at: event,
        place: event.target.closest(places) ?? document.body,
        counter: event.target.closest(counting),
        isBack: !!event.target.closest(wayBack),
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

function isSecond(first: Press, { at, place, counter, isBack, button }: Press): boolean {
  const pause = at.timeStamp - first.at.timeStamp;
  const isNear = Math.hypot(at.clientX - first.at.clientX, at.clientY - first.at.clientY) < FARTHEST;
  if (!isNear || pause > UNSEEN) return false;
  if (!first.button || !first.box) return !place.contains(first.place); // what has opened since was not aimed at
  if (counter && counter === first.counter) return false;
  if (pause < FASTEST_ON_PURPOSE) return true;
  if (isBack && first.isBack) return false;
  if (place !== first.place || button === first.button) return true;
  // Another button is meant only if it has been there, beside the first.
  const { left, right, top, bottom } = first.box;
  const isOverFirst = at.clientX > left && at.clientX < right && at.clientY > top && at.clientY < bottom;
  const now = first.button.getBoundingClientRect();
  return isOverFirst || Math.hypot(now.left - left, now.top - top) > 1;
}
