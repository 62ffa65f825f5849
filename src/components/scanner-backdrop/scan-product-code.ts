import { StringUtil } from '../../models/string-util';
import { UpcUtil } from '../../models/upc-util';
import type { EventBus } from '../../services/events';
import type { PageStack } from '../../services/navigation/page-stack';

/** Lets the user scan a code, and gives it as the catalog knows it; nothing when there was none. */
export async function scanProductCode(stack: PageStack<never>, events: EventBus): Promise<string | undefined> {
  const code = await stack.openModal('ScannerBackdropPage');
  if (!StringUtil.isNotBlank(code)) return undefined;
  events.publish('analytics:bacode:success');
  return UpcUtil.shouldTrimUpc(code) ? UpcUtil.trimUpc(code) : code.trim();
}
