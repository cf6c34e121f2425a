import { notify } from '@/capsule';
import { deleteBookList, type ListSummary } from '@/store/book-lists';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';
import { isSure } from '@/ui/questions';

/** Deletes one of the family's lists if the user agrees. Answers whether the list is gone. */
export async function deleteListIfSure(list: ListSummary): Promise<boolean> {
  const { bookLists: t } = currentStrings();
  const sure = await isSure({
    title: t.deleteAsk(list.title),
    text: t.deleteBody,
    label: t.deleteOk,
    kind: 'destructive',
  });
  if (!sure) return false;
  await deleteBookList(list.id);
  notify(t.deletedToast(list.title), { tone: 'info', detail: t.factBooks(list.item_count) });
  void sync();
  return true;
}
