/** The wire reels' pages: one script, since the user goes through all of them. */
export { WireReelEditAlertPage } from './cell-wire/wire-reel-edit-alert.page';
export { WireReelNewPage } from './new-reel/wire-reel-new.page';
export { WireReelEditPage } from './parallel-reel/wire-reel-edit.page';
export { WireReelExistingReelListPage } from './reel-list/wire-reel-existing-reel-list.page';
export { SingleReelEditPage } from './single-reel/single-reel-edit.page';
export { WireReelSelectionPage } from './reel-type/wire-reel-selection.page';
