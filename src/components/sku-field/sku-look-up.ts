import { signal } from '@angular/core';
import { logFault } from '../../services/backend-error';

/** Each pause in the typing costs one request, not each key. */
const PAUSE = 300;
/** The second of two quick presses of Enter comes sooner. */
const QUICK = 500;

/** What is known of a code: what it stands for, that there is nothing, or that nobody could be asked. */
export type SkuAnswer<Found> = Found | 'unknown' | 'failed';

/** Finds the product or tool of the code that the user types or scans. An answer to an earlier code is dropped. */
export class SkuLookUp<Found extends object> {
  readonly sku = signal('');
  /** Nothing before the field has been used, and while an answer is awaited. */
  readonly answer = signal<SkuAnswer<Found> | undefined>(undefined);
  readonly isVerifying = signal(false);

  private clearedAt = -QUICK;
  private pause?: ReturnType<typeof setTimeout>;
  private asked?: { sku: string; answer: Promise<SkuAnswer<Found>> };

  constructor(private readonly find: (sku: string) => Promise<Found | null | undefined>) {}

  enter(sku: string): void {
    if (sku.trim() !== this.sku().trim()) this.forget();
    this.sku.set(sku);
    clearTimeout(this.pause);
    this.pause = setTimeout(() => void this.look(), PAUSE);
  }

  /** Empties the field once its code has been used; another that was entered meanwhile stays. */
  take(sku: string): void {
    if (this.sku() !== sku) return;
    clearTimeout(this.pause);
    this.forget();
    this.sku.set('');
    this.clearedAt = performance.now();
  }

  /** Whether what was here has just been taken: Enter pressed twice on the button adds it once. */
  isJustTaken(): boolean {
    return !this.sku() && performance.now() < this.clearedAt + QUICK;
  }

  /** The answer to what the field holds now; one that is there or on its way isn't asked for again. */
  async look(): Promise<SkuAnswer<Found>> {
    clearTimeout(this.pause);
    const sku = this.sku().trim();
    if (this.asked?.sku === sku && this.answer() !== 'failed') return this.asked.answer;
    const asked = { sku, answer: this.ask(sku) };
    this.asked = asked;
    this.answer.set(undefined);
    this.isVerifying.set(true);
    const answer = await asked.answer;
    if (this.asked !== asked) return answer;
    this.answer.set(answer);
    this.isVerifying.set(false);
    return answer;
  }

  private async ask(sku: string): Promise<SkuAnswer<Found>> {
    if (!sku) return 'unknown';
    try {
      return (await this.find(sku)) ?? 'unknown';
    } catch (error) {
      logFault(error);
      return 'failed';
    }
  }

  private forget(): void {
    this.asked = undefined;
    this.answer.set(undefined);
    this.isVerifying.set(false);
  }
}
