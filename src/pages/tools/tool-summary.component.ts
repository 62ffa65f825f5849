/*
 * Shows one tool as a picture with its texts beside it, followed by whatever the parent places
 * inside. The texts come straight from the tool input, while the photo is looked up through
 * ToolPhotos and turned into an image address when it arrives, so the tool can be read before its
 * picture is there.
 */
import { ChangeDetectionStrategy, Component, computed, inject, input, resource } from '@angular/core';
import { ItemPictureComponent } from '../../components/item-picture/item-picture.component';
import { LabelledValueComponent } from '../../components/labelled-value/labelled-value.component';
import { DataUtil } from '../../services/data-util';
import type { ListedTool } from '../stock-work/tool-records';
import { ToolPhotos } from './tool-photos';

/** What tells one tool from another, with its photo as soon as that has come. What stands inside follows below. */
@Component({
  selector: 'tool-summary',
  imports: [ItemPictureComponent, LabelledValueComponent],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `
    @let about = tool();
    <item-picture icon="zuv-tool" [address]="address()" />
    <span class="texts">
      @if (about.description) {
        <strong>{{ about.description }}</strong>
      }
      @if (about.mfrCode || about.catalogNumber) {
        <span class="detail">{{ about.mfrCode }} {{ about.catalogNumber }}</span>
      }
      <labelled-value label="Asset:" [value]="about.assetNumber" />
      <ng-content />
    </span>
  `,
  styles: `
    :host {
      display: flex;
      flex: 1;
      align-items: flex-start;
      gap: 12px;
      min-width: 0;
    }
    item-picture {
      --size: 56px;
    }
    strong {
      font-weight: 600;
    }
    labelled-value {
      --value-weight: 600;
      display: block;
    }
    .texts {
      flex: 1;
      align-self: center; /* of some tools only the number is known */
      min-width: 0;
      overflow-wrap: anywhere;
    }
  `,
})
export class ToolSummaryComponent {
  readonly tool = input.required<ListedTool>();

  private readonly photos = inject(ToolPhotos);
  /**
   * Reading tool() in params makes a new tool start a new lookup. Angular aborts the one still
   * running, so a late photo can't end up beside another tool.
   */
  private readonly photo = resource({
    params: () => this.tool(),
    loader: ({ params: tool, abortSignal }) => this.photos.find(tool, abortSignal),
  });
  protected readonly address = computed(() => {
    // value() throws when the lookup has failed, so hasValue() is asked first. Without a photo
    // both arguments below are undefined.
    const photo = this.photo.hasValue() ? this.photo.value() : undefined;
    return DataUtil.getSanitizedImgData(photo?.image, photo?.contentType);
  });
}
