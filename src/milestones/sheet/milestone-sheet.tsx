/*
 * Shows the picked badge in a bottom sheet. `milestoneDetails` and `timelineOf` turn the pick and
 * the wall's state into plain data, and the cards below the head are drawn only where that data
 * has something for them. The sheet holds no state of its own: closing, sharing and opening a link
 * are passed up to the parent, which decides when `pick` becomes null.
 */
import { type FamilyMember } from '@/api/family-members';
import { BottomSheet } from '@/ui/bottom-sheet';
import { useStrings } from '@/ui/use-strings';

import { type EarnedBadge, type OnceKey } from '../badge';
import { badgeDate } from '../badge-texts';
import { type MilestoneState } from '../milestones';
import { linkOf, milestoneDetails, timelineOf } from './milestone-details';
import { BadgeHead, type BadgeLink, DotRow, LinkRow, SheetCard } from './parts';
import { type MilestonePick } from './pick';

/**
 * With seven sets under way, the first five are listed. `underWay` sorts by the share that is
 * read, so the cut drops the least complete ones as long as that order is kept.
 */
const MOST_GOING = 5;

interface MilestoneSheetProps {
  pick: MilestonePick | null;
  state: MilestoneState;
  members: FamilyMember[];
  onClose: () => void;
  onShare: (badge: EarnedBadge) => void;
  onOpen: (link: BadgeLink) => void;
  onClosed: () => void;
}

/** One badge: how and when it is earned, and the book, steps or other entries that belong to it. */
export function MilestoneSheet(props: MilestoneSheetProps) {
  const { pick, state, members, onClose, onShare, onOpen, onClosed } = props;
  const t = useStrings();
  // Null while nothing is picked, so the body, the share action and the close button disappear
  // together with the pick.
  const details = pick && milestoneDetails(t, pick, state, members);
  const badge = details?.badge;
  // An empty list leaves out the whole series card, including its title.
  const steps = details ? timelineOf(t, details, state) : [];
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
          <BadgeHead
            art={details.art}
            locked={details.locked}
            title={details.title}
            lines={[
              details.how,
              details.timeline?.key === 'streak' ? t.milestones.streakRule : '',
              details.line,
            ]}
          />
          {details.link && (
            <SheetCard>
              <LinkRow link={details.link} onOpen={onOpen} />
            </SheetCard>
          )}
          {steps.length > 0 && (
            <SheetCard title={t.milestones.thisSeries}>
              {steps.map(({ id, ...step }) => (
                <DotRow key={id} {...step} />
              ))}
            </SheetCard>
          )}
          {details.items.length > 0 && (
            <SheetCard>
              {details.items.map((item) => (
                <ItemRow key={item.id} item={item} onOpen={onOpen} />
              ))}
            </SheetCard>
          )}
          <GoingCard of={pick} going={details.going} onOpen={onOpen} />
        </>
      )}
    </BottomSheet>
  );
}

/** One of the times that a badge was earned. */
function ItemRow({ item, onOpen }: { item: EarnedBadge; onOpen: (link: BadgeLink) => void }) {
  const t = useStrings();
  const date = badgeDate(t, item.date);
  // Checked before the link, so a birthday shows the age reached and does not lead to a book.
  if (item.key === 'birthday')
    return <DotRow label={t.milestones.birthdayAge(item.age ?? 0)} sub={date} />;
  const link = linkOf(item);
  if (link) return <LinkRow link={link} meta={date} onOpen={onOpen} />;
  return <DotRow label={item.book?.title ?? ''} sub={date} />;
}

interface GoingCardProps {
  of: MilestonePick;
  going: ReturnType<typeof milestoneDetails>['going'];
  onOpen: (link: BadgeLink) => void;
}

/** Sets or lists that are partly read. */
function GoingCard({ of, going = [], onOpen }: GoingCardProps) {
  const { milestones: t } = useStrings();
  // A next target has no earned badge to take a key from, so it has to leave before the next line.
  if (going.length === 0 || of.kind === 'next') return null;
  // The compiler does not check this cast. It holds as long as `going` is filled only for one-time
  // milestones, not for a series.
  const key = (of.kind === 'once' ? of.once.key : of.badge.key) as OnceKey;
  // A set opens as a book, because its id is used as a book id.
  const route = key === 'list' ? 'list' : 'book';
  return (
    <SheetCard title={t.goingHead(key)}>
      {going.slice(0, MOST_GOING).map(({ id, title, cover_url: cover, have, need }) => (
        <LinkRow
          key={id}
          link={{ route, id, title, cover }}
          meta={t.goingOf(key, have, need)}
          onOpen={onOpen}
        />
      ))}
    </SheetCard>
  );
}
