import { Injectable, inject } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { channels, hexAlphaToRgba, lightenDarkenColor } from '../models/color';
import { GeneralDataService } from './general-data.service';

const DEFAULT_COLOR = '2e77b5';

/** The organisation's theme colour, as the custom properties on which all styles are built. */
@Injectable({ providedIn: 'root' })
export class Theme {
  private readonly generalData = inject(GeneralDataService);

  private get color(): string {
    return this.generalData.getGeneralDataLocal()?.colors?.Color_1__c ?? DEFAULT_COLOR;
  }

  /** Colours the application after the general data, or in the default colour until there is any. */
  apply(): void {
    const color = this.color;
    const darker = lightenDarkenColor(color, -6);
    const rgb = channels(color).join(', ');
    const properties = {
      '--zuv-theme': `#${color}`,
      '--zuv-theme-darker': `#${darker}`,
      '--zuv-theme-darkest': `#${lightenDarkenColor(color, -20)}`,
      '--zuv-theme-60': hexAlphaToRgba(color, 0.6),
      '--zuv-theme-light': hexAlphaToRgba(darker, 0.3),
      '--ion-color-primary': `#${color}`,
      '--ion-color-primary-rgb': rgb,
      '--ion-color-primary-shade': `#${darker}`,
      '--ion-color-primary-tint': `#${lightenDarkenColor(color, 4)}`,
    };
    for (const [name, value] of Object.entries(properties)) document.documentElement.style.setProperty(name, value);
    void this.resetStatusBarColor();
  }

  /** For a page with a light header of its own; resetting takes it back. */
  async lightenStatusBar(): Promise<void> {
    if (!Capacitor.isNativePlatform() || !this.generalData.getGeneralDataLocal()?.colors?.Color_1__c) return;
    const { StatusBar, Style } = await import('@capacitor/status-bar');
    await StatusBar.setStyle({ style: Style.Light });
    await StatusBar.setBackgroundColor({ color: '#f4f4f4' });
  }

  async resetStatusBarColor(): Promise<void> {
    if (!Capacitor.isNativePlatform()) return;
    const { StatusBar, Style } = await import('@capacitor/status-bar');
    await StatusBar.setOverlaysWebView({ overlay: false });
    await StatusBar.setStyle({ style: Style.Dark });
    await StatusBar.setBackgroundColor({ color: `#${this.color}` });
  }
}
