import { registerIcons } from './app/icons';

registerIcons();

// The tests' document has no layout, so nothing stands anywhere.
document.elementsFromPoint ??= () => [];
