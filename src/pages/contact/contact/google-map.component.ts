/*
 * Turns an address into a map image that starts directions when tapped. On init it looks up the
 * place, reports it to the parent, and then asks for a picture as large as its own element. A
 * failed search and an image that doesn't load both end in `mapFailed`, which leaves the reaction
 * to the parent.
 */
import { ChangeDetectionStrategy, Component, ElementRef, inject, input, output, signal } from '@angular/core';
import type { OnInit } from '@angular/core';
import { logFault } from '../../../services/backend-error';
import { GoogleMapsService } from '../../../services/device/google-maps.service';
import type { Place } from '../../../services/device/google-maps.service';

/** A picture of the map around an address; a tap on it leads there. */
@Component({
  selector: 'google-map',
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    <button type="button" id="map" aria-label="Directions to the branch" (click)="mapClicked()">
      @if (picture(); as address) {
        <img [src]="address" alt="" (error)="mapFailed.emit()" />
      }
    </button>
  `,
  styles: `
    :host,
    button,
    img {
      display: block;
      width: 100%;
      height: 100%;
    }
    button {
      padding: 0;
      border: 0;
      background: var(--zuv-band);
    }
    img {
      object-fit: cover;
    }
  `,
})
export class GoogleMapComponent implements OnInit {
  /**
   * Read once, in `ngOnInit`: a later change of the address doesn't bring a new picture.
   */
  readonly address = input.required<string>();
  readonly gotGeoCords = output<Place>();
  readonly mapFailed = output<void>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly googleMapsService = inject(GoogleMapsService);
  /**
   * Needs no signal, since the template doesn't read it; only the tap does.
   */
  private place?: Place;
  protected readonly picture = signal<string | undefined>(undefined);

  /**
   * Required inputs can't be read in the constructor yet, so the search starts here.
   */
  async ngOnInit(): Promise<void> {
    try {
      this.place = await this.googleMapsService.geocodeLocation(this.address());
    } catch (error) {
      logFault(error);
      this.mapFailed.emit();
      return;
    }
    this.gotGeoCords.emit(this.place);
    // Measured after the wait rather than at creation, when the element may have no size yet.
    const { clientWidth, clientHeight } = this.element;
    this.picture.set(this.googleMapsService.pictureOf(this.place, clientWidth, clientHeight));
  }

  protected mapClicked(): void {
    // The button is there before the place is known; a tap until then has no effect.
    if (this.place) this.googleMapsService.startDirections(this.place);
  }
}
