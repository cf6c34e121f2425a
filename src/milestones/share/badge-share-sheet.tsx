/*
 * Offers two sheets that share a badge as an image, one for a child's badge and one for a family's
 * contribution. The first leaves the drawing to `BadgeShareCard`; the second fills `BadgeHero`
 * itself, as there is no child to name. Both read the share settings, measure the card's width and
 * wrap the card with a footer in the badge's tone.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { type ContribBadge } from '@/api/wire/contributions';
import { SHARE_URL } from '@/ui/share/share-card';
import { ShareFooter } from '@/ui/share/share-footer';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';
import { type Child } from '@/store/children';
import { strings } from '@/strings';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';

import { type EarnedBadge } from '../badge';
import { badgeDate } from '../badge-texts';
import { badgeTone, type CardTone } from '../badge-tones';
import { contribArtKey } from '../contribution-badges/rules';
import { contribShareHow, contribTitle } from '../contribution-badges/texts';
import { BadgeHero } from './badge-hero';
import { BadgeShareCard, BadgeShareToggles } from './badge-share-card';
import { badgeCardTone } from './card-copy';

/**
 * `B` is the kind of badge. A null `badge` keeps the sheet closed whatever `visible` says.
 */
interface SheetProps<B> {
  visible: boolean;
  onClose: () => void;
  badge: B | null;
  uiLang: string;
}

/** Shares a child's badge as an image. */
export function BadgeShareSheet({
  visible,
  onClose,
  badge,
  child,
  uiLang,
}: SheetProps<EarnedBadge> & { child: Child | null }) {
  const isOpen = visible && !!badge;
  const { prefs, toggle } = useSharePrefs(isOpen);
  const width = useShareCardWidth();
  // The sheet is rendered without a badge too, so the card and its switches must cope with an
  // empty list.
  const badges = badge ? [badge] : [];
  const card = { badges, child, prefs, uiLang };
  return (
    <ShareSheet
      visible={isOpen}
      onClose={onClose}
      uiLang={uiLang}
      title={strings(uiLang).milestones.shareTitle}
      meta={(prefs.name && child?.name) || undefined}
      toggles={<BadgeShareToggles {...card} toggle={toggle} />}
    >
      <WithFooter tone={badgeCardTone(badges)} uiLang={uiLang}>
        <BadgeShareCard {...card} width={width} />
      </WithFooter>
    </ShareSheet>
  );
}

/** Shares a badge that the family earned for what it gave to the catalogue. */
export function ContribBadgeShareSheet({
  visible,
  onClose,
  badge,
  uiLang,
}: SheetProps<ContribBadge>) {
  const t = strings(uiLang);
  // The hooks below run on every render, also while `badge` is null, so the null checks stay in
  // the values and the markup instead of an early return.
  const isOpen = visible && !!badge;
  const { prefs, toggle } = useSharePrefs(isOpen);
  const width = useShareCardWidth();
  const art = badge ? contribArtKey(badge.key, badge.tier) : '';
  const tone = badgeTone(art);
  // The title decides whether there is a switch at all. With a title and `covers` on, the line
  // reads date and book; in the other cases it reads date and how the badge was earned.
  const book = badge?.book?.title;
  return (
    <ShareSheet
      visible={isOpen}
      onClose={onClose}
      uiLang={uiLang}
      title={t.milestones.shareTitle}
      toggles={
        book ? (
          <ShareToggles
            prefs={prefs}
            toggle={toggle}
            uiLang={uiLang}
            hasChild={false}
            hasBirthday={false}
            hasWho={false}
            coversLabel={t.weekShare.showBookTitle}
            coversSub={null}
          />
        ) : null
      }
    >
      <WithFooter tone={tone} uiLang={uiLang}>
        {badge && (
          <BadgeHero
            arts={[art]}
            tone={tone}
            title={contribTitle(t, badge)}
            line={`${badgeDate(t, badge.date)} · ${
              book && prefs.covers
                ? t.milestones.shareBook(book)
                : contribShareHow(t, badge.key, badge.tier)
            }`}
            width={width}
            uiLang={uiLang}
          />
        )}
      </WithFooter>
    </ShareSheet>
  );
}

/**
 * The view behind the card and the footer has the same ink colour as the hero, so the two join
 * without a visible edge.
 */
const WithFooter = ({
  tone,
  uiLang,
  children,
}: {
  tone: CardTone;
  uiLang: string;
  children: ReactNode;
}) => (
  <View style={{ backgroundColor: tone.ink }}>
    {children}
    <ShareFooter uiLang={uiLang} url={SHARE_URL} tone={tone} />
  </View>
);
