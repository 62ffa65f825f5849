/**
 * Directions and orientations of a scroll indicator, numbered from 0 in order.
 */
export enum ScrollIndicatorDirection {
  Up,
  Down,
  Left,
  Right,
}

export enum ScrollIndicatorOrientation {
  Horizontal,
  Vertical,
}
