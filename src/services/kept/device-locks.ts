import { Injectable } from '@angular/core';

/** What only one may do at a time, in all windows of the application. A window that is closed lets go. */
@Injectable({ providedIn: 'root' })
export class DeviceLocks {
  /** Waits until nobody else holds it. */
  async hold<Result>(name: string, work: () => Promise<Result>): Promise<Result> {
    return navigator.locks.request(name, work);
  }

  /** Does nothing where somebody else holds it. */
  async tryToHold<Result>(name: string, work: () => Promise<Result>): Promise<Result | undefined> {
    return navigator.locks.request(name, { ifAvailable: true }, (lock) => (lock ? work() : Promise.resolve(undefined)));
  }
}
