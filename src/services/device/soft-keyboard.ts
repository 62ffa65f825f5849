import { Injectable, signal } from '@angular/core';
import { Capacitor } from '@capacitor/core';
import { Keyboard } from '@capacitor/keyboard';

/** Whether the device's own keyboard covers a part of the screen. Browsers do not tell. */
@Injectable({ providedIn: 'root' })
export class SoftKeyboard {
  private readonly open = signal(false);
  readonly isOpen = this.open.asReadonly();

  constructor() {
    if (!Capacitor.isPluginAvailable('Keyboard')) return;
    void Keyboard.addListener('keyboardWillShow', () => this.open.set(true));
    void Keyboard.addListener('keyboardDidHide', () => this.open.set(false));
  }
}
