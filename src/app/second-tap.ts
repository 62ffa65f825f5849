/** The two taps of one that was meant to be single come faster than this, and no further apart. */
const LONGEST_PAUSE = 400;
const FARTHEST = 30;

/** A page can lie under the finger before the second tap, and in its footer the submission of what led there. */
const places = '.ion-page, ion-footer, ion-modal, ion-alert, ion-action-sheet, ion-popover';

/**
 * The second of two quick taps is meant for what the first one hit. Where something has opened or closed under the
 * finger meanwhile, it must not answer the one or press what lies below the other. A question takes one tap only, and
 * so does a page's main action: after "Add Product" the second would add an empty form.
 */
export function dropSecondTaps(): void {
  let last: { event: MouseEvent; place: Element | null } | undefined;
  let isTouch = false;
  window.addEventListener('pointerdown', ({ pointerType }) => (isTouch = pointerType === 'touch'), true);
  window.addEventListener(
    'click',
    (event) => {
      if (!event.isTrusted || !(event.target instanceof Element)) return; // such as for a download
      const place = event.target.closest(places);
      const isSecond =
        last &&
        (isTouch || event.detail > 1) && // a mouse counts its clicks itself
        event.timeStamp - last.event.timeStamp < LONGEST_PAUSE &&
        Math.hypot(event.clientX - last.event.clientX, event.clientY - last.event.clientY) < FARTHEST;
      const takesOne = event.target.closest('page-button, ion-alert, ion-action-sheet');
      if (isSecond && (last!.place !== place || takesOne)) {
        event.preventDefault();
        event.stopImmediatePropagation();
      } else last = { event, place };
    },
    true,
  );
}
