/*
 * Shows the details of whatever badge or series was picked, in a bottom sheet. The pick and the
 * family's data are turned into plain texts, books and steps by `contribDetails` and
 * `contribTimeline`, and this component just lays them out. It keeps no state: the parent holds
 * the pick, and closing, sharing and opening a book go back to it through callbacks.
 */
import { type ContribBadge, type FamilyBadges } from '@/api/wire/contributions';
import { BottomSheet } from '@/ui/bottom-sheet';
import { useStrings } from '@/ui/use-strings';

import { BadgeHead, DotRow, LinkRow, SheetCard } from '../sheet/parts';
import { contribDetails, contribTimeline } from './contrib-details';
import { type ContribBadgePick } from './pick';

/**
 * Applies to the safety books as well as to the top list; further books are cut off without a
 * hint.
 */
const MOST_BOOKS = 5;

interface ContribBadgeSheetProps {
  pick: ContribBadgePick | null;
  data: FamilyBadges | null;
  onClose: () => void;
  onClosed: () => void;
  onOpenBook: (bookId: string) => void;
  onShare: (badge: ContribBadge) => void;
}

/** One badge or series of the family: how it is earned, and the books behind it. */
export function ContribBadgeSheet(props: ContribBadgeSheetProps) {
  const { pick, data, onClose, onClosed, onOpenBook, onShare } = props;
  const t = useStrings();
  // Null until there is both a pick and data. The sheet itself opens with the pick alone, so it
  // can be open and still empty.
  const details = pick && data && contribDetails(t, pick, data);
  // Null for anything not yet earned, which leaves the sheet without a share action and sets
  // `closeX` to false.
  const badge = details?.badge;
  // `details` can only be set if `data` is, hence the assertion.
  const steps = details ? contribTimeline(t, details, data!) : [];
  return (
    <BottomSheet
      visible={!!pick}
      onClose={onClose}
      onClosed={onClosed}
      scroll
      closeX={!!badge}
      action={
        badge && {
          label: t.milestones.shareAction,
          icon: 'share',
          onPress: () => onShare(badge),
        }
      }
    >
      {details && (
        <>
          <BadgeHead {...details} lines={[details.how, details.line]} />
          {steps.length > 0 && (
            <SheetCard title={t.contribBadges.thisSeries}>
              {steps.map(({ id, ...step }) => (
                <DotRow key={id} {...step} />
              ))}
            </SheetCard>
          )}
          {details.books.length > 0 && (
            <SheetCard title={details.series === 'c_reach' ? t.contribBadges.topHead : undefined}>
              {details.books
                .slice(0, MOST_BOOKS)
                .map(({ book: { id, title, cover_url }, meta }) => (
                  <LinkRow
                    key={id}
                    link={{ route: 'book', id, title, cover: cover_url }}
                    meta={meta}
                    onOpen={() => onOpenBook(id)}
                  />
                ))}
            </SheetCard>
          )}
        </>
      )}
    </BottomSheet>
  );
}
