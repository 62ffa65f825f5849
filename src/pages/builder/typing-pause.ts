/** How long the user must have stopped typing before the builder is searched, in milliseconds. */
export const TYPING_PAUSE = 250;
