export enum PermissionStatus {
  GRANTED,
  /** The user refused when asked. */
  DENIED,
  /** The system no longer asks; only its settings can grant it. */
  SETTINGSALERT,
}
