import { Injectable, inject } from '@angular/core';
import { Capacitor, SystemBarType, SystemBars, SystemBarsStyle } from '@capacitor/core';
import { channels, hexAlphaToRgba, lightenDarkenColor } from '../../models/color';
import { GeneralDataService } from '../organisation/general-data.service';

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
    this.resetStatusBarColor();
  }

  /** For a page with a light header of its own; resetting takes it back. */
  lightenStatusBar(): void {
    if (this.generalData.getGeneralDataLocal()?.colors?.Color_1__c) colorStatusBar('#f4f4f4', SystemBarsStyle.Light);
  }

  /** For the camera's picture. */
  blackenStatusBar(): void {
    colorStatusBar('#000', SystemBarsStyle.Dark);
  }

  resetStatusBarColor(): void {
    colorStatusBar('var(--zuv-theme)', SystemBarsStyle.Dark);
  }
}

/** The page lies below the clock too, and draws what is behind it; see `styles/_base.scss`. */
function colorStatusBar(color: string, style: SystemBarsStyle): void {
  document.documentElement.style.setProperty('--zuv-status-bar', color);
  if (Capacitor.isNativePlatform()) void SystemBars.setStyle({ style, bar: SystemBarType.StatusBar });
}
