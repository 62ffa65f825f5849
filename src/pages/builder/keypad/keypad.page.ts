import { DecimalPipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, linkedSignal, signal } from '@angular/core';
import { IonContent, IonFooter, IonIcon } from '@ionic/angular';
import { PageButtonComponent } from '../../../components/page-button/page-button.component';
import { formatAmount, priceUnitText } from '../../../models/amount';
import { SoftKeyboard } from '../../../services/device/soft-keyboard';
import { Messages } from '../../../services/messages';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { GeneralDataService } from '../../../services/organisation/general-data.service';
import { BuilderCart } from '../builder-cart';
import { BuilderOrder } from '../builder-order';
import type { BuilderOrderLine, ChosenProduct, ProductVariant } from '../builder-records';
import type { OpenBuilder } from '../open-builder';
import { choicesOf, matchupFor, orderLineOf } from '../product-match';
import { quantityProblem, stepped, withDigit, withoutDigit } from './quantity';

const LONGEST_NOTE = 80;
/** A tap so soon after a variant was added, in milliseconds, is still meant for that one. */
const LATE_TAP = 1000;

/** Takes how many of a product the user wants into the cart: of several variants, one after the other. */
@Component({
  selector: 'page-keypad',
  imports: [DecimalPipe, IonContent, IonFooter, IonIcon, PageButtonComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './keypad.page.html',
  styleUrl: './keypad.page.scss',
  host: { '[class.keyboard-open]': 'keyboard.isOpen()' },
})
export class KeypadPage {
  readonly builder = input.required<OpenBuilder>();
  readonly chosen = input.required<ChosenProduct>();
  /** A line of the builder's own order that is changed; the cart stays as it is. */
  readonly orderLine = input<BuilderOrderLine>();

  private readonly cart = inject(BuilderCart);
  private readonly generalData = inject(GeneralDataService);
  private readonly messages = inject(Messages);
  private readonly order = inject(BuilderOrder);
  protected readonly keyboard = inject(SoftKeyboard);
  protected readonly stack = injectPageStack();

  protected readonly digits = [7, 8, 9, 4, 5, 6, 1, 2, 3];
  protected readonly longestNote = LONGEST_NOTE;
  protected readonly product = computed(() => this.chosen().product);
  protected readonly variants = computed(() => this.product().ProductVariants ?? []);
  protected readonly variant = linkedSignal<ProductVariant | undefined>(
    () => this.variants().find(({ Id }) => Id === this.orderLine()?.productVariantId) ?? this.variants()[0],
  );
  protected readonly name = computed(() => this.variant()?.Name ?? this.product().Name);
  protected readonly step = computed(() => this.product().Increment || 1);

  private readonly choices = computed(() => {
    const line = this.orderLine();
    return line ? choicesOf(line) : this.builder().choicesIn(this.chosen().category);
  });
  /** What makes it this one of several products with its name. */
  protected readonly chosenValues = computed(() => {
    const { category, product } = this.chosen();
    const values = (category.Attributes ?? []).map(({ Name }) => this.choices()[Name]);
    return product.AlwaysDisplay ? '' : values.filter(Boolean).join(', ');
  });
  private readonly matchup = computed(() => matchupFor(this.product(), this.chosen().category, this.choices()));
  private readonly offer = computed(() => {
    const matchup = this.matchup();
    return matchup && this.builder().offerOf(matchup);
  });
  private readonly minimum = computed(() => (this.matchup() ? this.offer()?.minimum || 1 : undefined));
  private readonly multiple = computed(() => (this.matchup() ? this.offer()?.multiple || 1 : undefined));
  protected readonly price = computed(() => {
    const { price, priceUnitOfMeasure: unit } = this.offer()?.product ?? {};
    if (!price || !this.generalData.getPermissions().showPrices) return '';
    return `${formatAmount(price)} ${priceUnitText(unit) || 'each'}`;
  });

  protected readonly quantity = linkedSignal(() => this.orderLine()?.selectedQuantity ?? 0);
  protected readonly notes = linkedSignal(() => this.orderLine()?.notes ?? '');
  protected readonly problem = signal('');
  private isAdding = false;
  private addedAt = -Infinity;

  protected selectVariant(variant: ProductVariant): void {
    this.variant.set(variant);
    this.notes.set('');
    this.enter(0);
  }

  protected addDigit(digit: number): void {
    this.enter(withDigit(this.quantity(), digit));
  }

  protected removeDigit(): void {
    this.enter(withoutDigit(this.quantity()));
  }

  protected addStep(step: number): void {
    this.enter(stepped(this.quantity(), step));
  }

  private enter(quantity: number): void {
    this.addedAt = -Infinity;
    this.problem.set('');
    this.quantity.set(quantity);
  }

  protected async addToOrder(): Promise<void> {
    if (this.isAdding || performance.now() - this.addedAt < LATE_TAP) return;
    const problem = quantityProblem(this.quantity(), this.minimum(), this.multiple());
    this.problem.set(problem);
    if (problem) return this.quantity.set(0);
    this.isAdding = true;
    try {
      await this.add();
    } catch {
      // The user has been told, and finds quantity and note as they were.
    } finally {
      this.isAdding = false;
    }
  }

  private async add(): Promise<void> {
    const orderLine = this.orderLine();
    if (orderLine) {
      await this.order.changeLine(orderLine, { selectedQuantity: this.quantity(), notes: this.notes() });
      void this.stack.close();
      void this.messages.toast({ message: 'Product updated on order.', duration: 5000, buttons: ['OK'] });
      return;
    }
    const [quantity, variant] = [this.quantity(), this.variant()];
    const line = orderLineOf(this.chosen(), this.choices(), {
      quantity,
      variant,
      notes: this.notes(),
      minimum: this.minimum(),
      multiple: this.multiple(),
    });
    const isNoted = await this.messages.whileLoading('Adding to cart…', () =>
      this.cart.add(line, this.matchup(), this.offer()),
    );
    if (variant) {
      this.addedAt = performance.now();
      this.builder().added.update((added) => ({ ...added, [variant.Id]: quantity }));
    } else void this.stack.close();
    if (isNoted) void this.messages.toast({ message: 'Product added to order.', duration: 5000, buttons: ['OK'] });
  }
}
