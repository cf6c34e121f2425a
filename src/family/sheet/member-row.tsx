/*
 * Lays out the family's tiles in a row that scrolls sideways, with a dashed tile for the QR code
 * at the end. The tiles share one set of sizes, which tileSizes works out from the row's width and
 * the number of members. Scroll, layout and content events meet in look, which merges them into
 * one ref and derives from it whether the fade on the right shows. The swipe handler reads the
 * same ref.
 */
import { useRef, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { type FamilyMember } from '@/api/wire/family';
import { IconQrFrame } from '@/ui/icons';
import { ScrollFade } from '@/ui/scroll-fade';
import { useKeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { MemberTile } from './member-tile';
import { tileSizes } from './tile-sizes';

const SHEET_SIDES = 48;

interface MemberRowProps {
  waiting: FamilyMember[];
  shown: FamilyMember[];
  userId: string;
  isManager: boolean;
  canInvite: boolean;
  /** Left out until the service has told about the family. */
  onQr?: () => void;
  onOpen: (memberId: string) => void;
}

/** Everybody in the family, those who want to come in first. */
export function MemberRow(props: MemberRowProps) {
  const { waiting, shown, userId, isManager, canInvite, onQr, onOpen } = props;
  const { familyPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  const row = useColumn().width - SHEET_SIDES;
  // hasQr follows canInvite alone, although the QR tile also needs onQr. Its room is thus kept
  // from the start, and the other tiles don't change width when onQr arrives.
  const sizes = tileSizes(row, waiting.length + shown.length, {
    hasQr: canInvite,
    hasWaiting: waiting.length > 0,
  });
  // A ref, so that scrolling renders nothing by itself and the swipe callback reads the latest
  // position.
  const place = useRef({ x: 0, width: 0, content: 0 });
  const [hasMore, setHasMore] = useState(false);
  const look = (part: Partial<typeof place.current>) => {
    place.current = { ...place.current, ...part };
    const { x, width, content } = place.current;
    // A width of 0 means there was no layout yet. The 4 points absorb rounding near the end: with
    // width 342 and content 500, x = 150 still shows the fade, x = 154 doesn't.
    setHasMore(width > 0 && x + width < content - 4);
  };
  const keep = useKeepSwipe({
    atEnd: (direction) => direction === 'prev' && place.current.x <= 1,
  });
  return (
    <View {...keep}>
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={32}
        onScroll={({ nativeEvent }) => look({ x: nativeEvent.contentOffset.x })}
        onLayout={({ nativeEvent }) => look({ width: nativeEvent.layout.width })}
        onContentSizeChange={(content) => look({ content })}
        contentContainerStyle={{ gap: sizes.gap }}
      >
        {[...waiting, ...shown].map((member) => {
          // Members may open their own tile, a manager any tile. The others get no onPress.
          const isMe = member.id === userId;
          return (
            <MemberTile
              key={member.id}
              member={member}
              isMe={isMe}
              isWaiting={waiting.includes(member)}
              sizes={sizes}
              onPress={isManager || isMe ? () => onOpen(member.id) : undefined}
            />
          );
        })}
        {canInvite && onQr && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.qrTitle}
            onPress={onQr}
            style={[s.qr, { width: sizes.qrWidth, minHeight: sizes.minHeight }]}
          >
            <IconQrFrame size={22} color={c.ink3} />
            {t.qrTile.map((line) => (
              <Text key={line} style={s.qrLabel}>
                {line}
              </Text>
            ))}
          </Pressable>
        )}
      </ScrollView>
      <ScrollFade side="right" height={28} visible={hasMore} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  qr: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.ink4,
  },
  qrLabel: { fontFamily: Font.medium, fontSize: 11, lineHeight: 16, color: c.ink3 },
}));
