import { Injectable, inject } from '@angular/core';
import { CapacitorHttp } from '@capacitor/core';
import { DeviceUtil } from '../device-util';
import { deviceTimeout } from '../request-time';
import { Settings } from '../settings';

export interface Place {
  lat: number;
  long: number;
}

const SERVICE = 'https://maps.googleapis.com/maps/api';
const PIXEL_RATIO = 2;
/** The service draws nothing larger. */
const LARGEST = 640;

/** Finds addresses on the map, draws it, and leads there. */
@Injectable({ providedIn: 'root' })
export class GoogleMapsService {
  private readonly device = inject(DeviceUtil);
  private readonly settings = inject(Settings);

  /** On devices only, and with a key. */
  isAvailable(): boolean {
    return !this.device.isBrowser() && !!this.settings.current.mapsKey;
  }

  async geocodeLocation(address: string): Promise<Place> {
    const params = { address, key: this.settings.current.mapsKey };
    const { data } = await CapacitorHttp.get({ url: `${SERVICE}/geocode/json`, params, ...deviceTimeout });
    const place = data?.results?.[0]?.geometry?.location;
    if (!place) throw new Error('Could not resolve address');
    return { lat: place.lat, long: place.lng };
  }

  /** The address of a picture: a road map with the place marked in its middle. */
  pictureOf({ lat, long }: Place, width: number, height: number): string {
    const reduction = Math.min(1, LARGEST / Math.max(width, height));
    const query = new URLSearchParams({
      center: `${lat},${long}`,
      zoom: '15',
      size: [width, height].map((length) => Math.round(length * reduction)).join('x'),
      scale: String(PIXEL_RATIO),
      maptype: 'roadmap',
      markers: `color:0xB0C4DE|${lat},${long}`,
      key: this.settings.current.mapsKey,
    });
    return `${SERVICE}/staticmap?${query}`;
  }

  /** Opens the device's navigation. */
  startDirections({ lat, long }: Place): void {
    window.open(`https://www.google.com/maps/dir/?api=1&destination=${lat},${long}`, '_blank');
  }
}
