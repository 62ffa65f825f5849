/*
 * Shows one category of a product builder: the choices made for its attributes narrow the product
 * groups, a typed term narrows them further, and what remains is laid out as columns of tiles with
 * the quantities from the cart. The category and the builder's choices feed fitting, which feeds
 * groups, which feeds cards, so a handler that changes a choice, the term or the category has
 * nothing to rebuild. The choices and the record of hints already shown belong to the builder that
 * is passed in, while the closed sections and the typed text belong to the page.
 */
import { DecimalPipe } from '@angular/common';
import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  computed,
  inject,
  input,
  linkedSignal,
  signal,
  viewChild,
} from '@angular/core';
import { IonContent, IonIcon } from '@ionic/angular';
import { HeaderNavComponent } from '../../../components/header-nav/header-nav.component';
import { afterTyping } from '../../../components/search-field/after-typing';
import { SearchFieldComponent } from '../../../components/search-field/search-field.component';
import { EventBus } from '../../../services/events';
import { injectPageStack } from '../../../services/navigation/page-stack';
import { ActiveCart } from '../../cart/active-cart';
import type { BuilderCategory, BuilderGroup, BuilderProduct } from '../builder-records';
import type { OpenBuilder } from '../open-builder';
import { injectOpenMyOrder } from '../open-my-order';
import { fittingGroups, missingChoices, quantitiesInCart, requiredFirst, searchGroups } from '../product-match';
import { ScrollHintComponent } from '../scroll-hint.component';
import { TYPING_PAUSE } from '../typing-pause';

/**
 * The number of tiles in a full column.
 */
const COLUMN = 5;

/** A category's products that fit what the user chooses, and how many of each are in the cart. */
@Component({
  selector: 'page-product-groups',
  imports: [DecimalPipe, HeaderNavComponent, IonContent, IonIcon, ScrollHintComponent, SearchFieldComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  templateUrl: './product-groups.page.html',
  styleUrl: './product-groups.page.scss',
})
export class ProductGroupsPage {
  readonly builder = input.required<OpenBuilder>();
  /**
   * Has to be the name of one of the builder's categories, since the result of the lookup is taken
   * as present.
   */
  readonly categoryName = input.required<string>();

  private readonly active = inject(ActiveCart);
  private readonly events = inject(EventBus);
  private readonly stack = injectPageStack();
  readonly openMyOrder = injectOpenMyOrder();
  private readonly area = viewChild<ElementRef<HTMLElement>>('area');
  private readonly hint = viewChild.required(ScrollHintComponent);

  /** A related category is shown in place. */
  protected readonly category = linkedSignal<BuilderCategory>(() => this.find(this.categoryName())!);
  /**
   * Names that the builder has no category for are dropped, which is what lets showRelated take
   * its lookup as present.
   */
  protected readonly related = computed(() =>
    (this.category().RelatedCategories ?? []).filter((name) => this.find(name)),
  );
  protected readonly attributes = computed(() => requiredFirst(this.category()));
  protected readonly required = computed(() => this.attributes().filter(({ Required }) => Required));
  protected readonly choices = computed(() => this.builder().choicesIn(this.category()));
  protected readonly isComplete = computed(() => !missingChoices(this.category(), this.choices()).length);
  /**
   * Texts such as "Size: 12", in the order of the category's attributes; those without a choice
   * are left out.
   */
  protected readonly chosen = computed(() =>
    (this.category().Attributes ?? [])
      .filter(({ Name }) => this.choices()[Name])
      .map(({ Name }) => `${Name}: ${this.choices()[Name]}`),
  );

  /** The sections that the user has closed, by the names of their attributes. */
  protected readonly closed = signal<ReadonlySet<string>>(new Set());
  protected readonly typed = signal('');
  private readonly term = afterTyping(this.typed, TYPING_PAUSE);

  /**
   * Kept apart from the search so that a new term filters the list already computed here, without
   * matching the products against the choices again.
   */
  private readonly fitting = computed(() => fittingGroups(this.category(), this.choices()));
  private readonly groups = computed(() => searchGroups(this.fitting(), this.term(), this.category(), this.choices()));
  protected readonly cards = computed(() => {
    // The cart lines are summed up once for all the tiles; the function that comes back only looks
    // up each product.
    const quantityOf = quantitiesInCart(this.active.getCartLines(), this.category(), this.choices());
    return this.groups().map((group) => {
      const tiles = group.Products.map((product) => ({ product, quantity: quantityOf(group, product) }));
      return { group, columns: inColumns(tiles) };
    });
  });

  private hasEntered = false;

  constructor() {
    // Runs after rendering because the hint needs the element of the area. The category, the area,
    // the builder and the groups are read before the early return, so a change to any of them runs
    // this again.
    afterRenderEffect(() => {
      const { Name } = this.category();
      const area = this.area()?.nativeElement;
      const { hinted } = this.builder();
      // The names in hinted outlive this page as long as the builder does, so a category that has
      // had its hint gets no second one when the page is opened again.
      if (!this.groups().length || !area || !this.hasEntered || hinted.has(Name)) return;
      hinted.add(Name);
      this.hint().show(area);
    });
  }

  ionViewDidEnter(): void {
    this.hasEntered = true;
    this.events.publish('analytics:screenview', 'Product Builder Category Detail');
  }

  protected choose(attribute: string, value: string): void {
    // A term typed for the earlier products would otherwise go on narrowing those that fit the new
    // choice.
    this.typed.set('');
    this.builder().choose(this.category(), attribute, value);
  }

  protected toggleSection(name: string): void {
    // A signal compares by reference, so the set is copied; changing it in place would go
    // unnoticed. A delete that returns false means the section was open, and its name is added
    // instead.
    this.closed.update((closed) => {
      const next = new Set(closed);
      if (!next.delete(name)) next.add(name);
      return next;
    });
  }

  protected showRelated(name: string): void {
    this.hint().fade();
    // The page stays the same, so the area and its sibling columns would keep the scroll position
    // of the category before.
    for (const column of this.area()?.nativeElement.parentElement?.children ?? []) column.scrollTop = 0;
    // Overrides the linked signal only until the builder or categoryName changes; then the
    // category is looked up afresh.
    this.category.set(this.find(name)!);
  }

  protected fadeHint(): void {
    this.hint().fade();
  }

  protected openKeypad(group: BuilderGroup, product: BuilderProduct): void {
    const chosen = { category: this.category(), group, product };
    // An empty list of variants counts as none.
    const cssClass = product.ProductVariants?.length ? 'keypadModalVariants' : 'keypadModal';
    void this.stack.openModal('KeypadPage', { builder: this.builder(), chosen }, { cssClass, backdropDismiss: false });
  }

  private find(name: string): BuilderCategory | undefined {
    return this.builder().categories.find(({ Name }) => Name === name);
  }
}

function inColumns<Item>(items: readonly Item[]): Item[][] {
  // Twelve items give ceil(12 / 5) = 3 columns of 5, 5 and 2, as slice stops at the end of the
  // list; no items give no columns.
  const count = Math.ceil(items.length / COLUMN);
  return Array.from({ length: count }, (_, at) => items.slice(at * COLUMN, (at + 1) * COLUMN));
}
