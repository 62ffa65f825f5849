import type { Account } from '../models/general-data';
import type { PageStack } from '../services/navigation/page-stack';
import type {} from './pages';

declare const stack: PageStack;

/** Never runs: the compiler finds the faults. */
export async function openPages(): Promise<Account | 'all' | undefined> {
  await stack.open('HomePage');
  await stack.open('AccountPickerPage', { hideAll: true });
  // @ts-expect-error: a misspelt parameter
  await stack.open('AccountPickerPage', { hideAl: true });
  // @ts-expect-error: a parameter for a page that takes none
  await stack.open('HomePage', { hideAll: true });
  // @ts-expect-error: a parameter of a wrong type
  await stack.open('SearchGridPage', { searchTerm: 1 });
  // @ts-expect-error: a missing parameter
  await stack.open('SimilarProductsPage');
  // @ts-expect-error: another result than the page closes with
  const note: number | undefined = await stack.open('ShoppingCartNotePage', { lsiCartLine: {} as never });
  void note;

  // @ts-expect-error: a name that the table doesn't have
  await stack.open('QuotesDetailPage');

  // @ts-expect-error: a result that the page doesn't name
  await (stack as PageStack<Account>).close('all');
  return stack.open('AccountPickerPage');
}
