import { getBook } from '@/store/books';
import { type PickedBook } from '@/store/plan-picks';
import { CoverThumb } from '@/ui/cover-thumb';

import { useKeptLoad } from '../lanes/use-kept-load';

interface TodayCoverProps {
  bookId: string;
  title: string;
  picks: PickedBook[];
}

export function TodayCover({ bookId, title, picks }: TodayCoverProps) {
  const picked = picks.find((pick) => pick.book_id === bookId)?.cover_url;
  // `picks` change with each load of the plan. The book is then loaded again for its newest cover.
  const { data: book } = useKeptLoad(() => getBook(bookId), bookId, picks);
  return <CoverThumb uri={picked || book?.cover_url || null} title={title} width={70} radius={8} />;
}
