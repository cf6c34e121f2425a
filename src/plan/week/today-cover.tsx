import { useLoad } from '@/lib/use-load';
import { getBook } from '@/store/books';
import { type PickedBook } from '@/store/plan-picks';
import { CoverThumb } from '@/ui/cover-thumb';

interface TodayCoverProps {
  bookId: string;
  title: string;
  picks: PickedBook[];
}

export function TodayCover({ bookId, title, picks }: TodayCoverProps) {
  const picked = picks.find((pick) => pick.book_id === bookId)?.cover_url;
  const { data: book } = useLoad(() => getBook(bookId), bookId);
  return <CoverThumb uri={picked || book?.cover_url || null} title={title} width={70} radius={8} />;
}
