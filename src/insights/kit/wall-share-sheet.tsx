import { type ComponentProps } from 'react';

import { formatAge } from '@/api/current-child';
import { type Child } from '@/store/children';
import { ShareSheet, useShareCardWidth } from '@/ui/share-sheet';
import { SHARE_URL } from '@/ui/share/share-card';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { ShareToggles } from '@/ui/share/share-toggles';

import { ShareWallCard } from './wall-card';

type Told = 'period' | 'kicker' | 'unit' | 'books' | 'stats';

interface WallShareSheetProps extends Pick<ComponentProps<typeof ShareWallCard>, Told> {
  visible: boolean;
  onClose: () => void;
  uiLang: string;
  title: string;
  /** Names the time that the books were read in. */
  span: string;
  child: Pick<Child, 'name' | 'birthday' | 'avatar_url'> | null;
  /** The day for which the picture gives the child's age; today if left out. */
  at?: Date;
}

/** Shares the books of a week or month as a picture. Switches decide what it tells of the child. */
export function WallShareSheet(props: WallShareSheetProps) {
  const { visible, onClose, uiLang, title, span, child, at, ...told } = props;
  const width = useShareCardWidth();
  const { prefs, toggle } = useSharePrefs(visible);
  const name = (prefs.name && child?.name) || null;
  return (
    <ShareSheet
      visible={visible}
      onClose={onClose}
      uiLang={uiLang}
      title={title}
      meta={[span, name].filter(Boolean).join(' · ')}
      toggles={
        <ShareToggles
          prefs={prefs}
          toggle={toggle}
          hasChild={!!child}
          hasBirthday={!!child?.birthday}
          uiLang={uiLang}
        />
      }
    >
      <ShareWallCard
        width={width}
        uiLang={uiLang}
        name={name}
        age={prefs.age ? formatAge(child?.birthday, uiLang, at) : null}
        photo={child?.avatar_url ?? null}
        count={told.books.length}
        showCovers={prefs.covers}
        url={SHARE_URL}
        {...told}
      />
    </ShareSheet>
  );
}
