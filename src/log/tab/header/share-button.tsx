/*
 * Draws the share button and the two sheets behind it. One state value decides which sheet is
 * visible, so they cannot both be open. A user who is neither a child nor a guest, and has a
 * current child, first picks between the picture and the statement; others go straight to the week
 * sheet.
 */
import { useState } from 'react';
import { Pressable } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { SharePickSheet } from '@/insights/week/share-pick-sheet';
import { WeekShareSheet } from '@/insights/week/week-share-sheet';
import { openRoute } from '@/ui/open-route';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { type LogData } from '../load-log';

interface ShareButtonProps {
  data: LogData;
  access: AccessRecord;
}

/** Shares a picture of the week, or leads to the reading statement for school. */
export function ShareButton({ data, access }: ShareButtonProps) {
  const s = useStyles();
  const c = useColors();
  const uiLang = useUiLang();
  const { shareShort } = useStrings().logsPage;
  // Null means that both are closed. Choosing the picture in the first sheet moves from "pick" to
  // "week", and closing either one goes back to null.
  const [sheet, setSheet] = useState<'pick' | 'week' | null>(null);
  const { weekShare, child } = data;
  // Has to stay below the hooks, which React needs in the same order on each render. Without a
  // week to share, the way to the statement is missing here, too.
  if (!weekShare) return null;
  const close = () => setSheet(null);
  // Holds the child itself if all conditions are met, so use it only as a condition.
  const hasChoice = !access.isChild && !access.isGuest && child;
  return (
    <>
      <Pressable
        accessibilityRole="button"
        hitSlop={8}
        onPress={() => setSheet(hasChoice ? 'pick' : 'week')}
        style={s.button}
      >
        <MIcon name="iosShare" size={15} color={c.accentText} />
        <Text style={s.text}>{shareShort}</Text>
      </Pressable>
      <SharePickSheet
        visible={sheet === 'pick'}
        onClose={close}
        childName={child?.name ?? null}
        uiLang={uiLang}
        onCard={() => setSheet('week')}
        onStatement={() =>
          openRoute(`/statement${child ? `?child=${encodeURIComponent(child.id)}` : ''}`)
        }
      />
      <WeekShareSheet
        visible={sheet === 'week'}
        onClose={close}
        week={weekShare}
        child={child}
        uiLang={uiLang}
      />
    </>
  );
}

const useStyles = themedStyles((c) => ({
  button: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 10,
    paddingVertical: 5,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  text: { fontFamily: Font.semibold, fontSize: 12.5, lineHeight: 18, color: c.accentText },
}));
