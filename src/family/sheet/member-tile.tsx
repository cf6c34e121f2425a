/*
 * Draws one member as a tile, in one of two shapes that sizes.flat selects: a wide one with the
 * name beside the picture, or a narrow one with the name below it. The membership status decides
 * about photo and role line, while isWaiting adds the coloured border and the label that asks for
 * a decision. Without onPress the tile has no chevron.
 */
import { View } from 'react-native';

import { type FamilyMember } from '@/api/wire/family';
import { Avatar } from '@/ui/avatar';
import { IconChevronRight } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { memberInitial, memberName } from '../info/member-name';
import { roleTitle } from '../info/who-may';
import { type TileSizes } from './tile-sizes';

interface MemberTileProps {
  member: FamilyMember;
  isMe: boolean;
  /** Wants to come in, and the viewer decides. */
  isWaiting: boolean;
  sizes: TileSizes;
  /** Left out if the viewer may not open this member's page. */
  onPress?: () => void;
}

export function MemberTile({ member, isMe, isWaiting, sizes, onPress }: MemberTileProps) {
  const strings = useStrings();
  const { familyPage: t, settingsPage } = strings;
  const s = useStyles();
  const { chevron } = useColors();
  // Not the same as isWaiting: viewers who are still pending themselves see their own tile with
  // isPending true and isWaiting false. It then has the pending text, but nothing to confirm.
  const isPending = member.membership_status === 'pending';
  // An empty relation falls back to the member's name as well, because of the ||.
  const name = (member.relation || memberName(member)) + (isMe ? settingsPage.memberMe : '');
  const { flat } = sizes;
  // The label to confirm takes the chevron's place, so a tile never has both. In the narrow shape
  // the chevron is positioned absolutely and takes no room from the centred texts.
  return (
    <MaybeButton
      onPress={onPress}
      style={[
        s.tile,
        { width: sizes.width(isWaiting), minHeight: sizes.minHeight },
        flat && s.flat,
        isWaiting && s.waiting,
      ]}
    >
      <Avatar
        name={memberInitial(member)}
        photo={isPending ? null : member.avatar_url}
        size={flat ? 48 : 38}
        selected={isMe && !isPending && !member.avatar_url}
      />
      <View style={[s.texts, flat && s.flatTexts]}>
        <Text numberOfLines={flat ? 2 : 1} style={[s.name, flat && s.flatName]}>
          {name}
        </Text>
        <Text numberOfLines={1} style={[s.role, isPending && s.pending]}>
          {isPending ? t.pendingChip : roleTitle(member, strings) || t.identityMember}
        </Text>
      </View>
      {isWaiting && <Text style={s.review}>{settingsPage.goConfirm}</Text>}
      {!!onPress && !isWaiting && (
        <View style={!flat && s.corner}>
          <IconChevronRight size={13} color={chevron} />
        </View>
      )}
    </MaybeButton>
  );
}

/**
 * The plain tile has a transparent border, so that the accent colour of a waiting one doesn't
 * shift its content. flat has to follow tile in the style list to override its gap and padding.
 */
const useStyles = themedStyles((c) => ({
  tile: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 8,
    paddingVertical: 12,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  flat: { flexDirection: 'row', gap: 12, paddingHorizontal: 14 },
  waiting: { borderColor: c.accent },
  texts: { maxWidth: '100%', alignItems: 'center', gap: 2 },
  flatTexts: { flex: 1, alignItems: 'flex-start' },
  name: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink },
  flatName: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22 },
  role: { fontFamily: Font.regular, fontSize: 11, lineHeight: 16, color: c.ink3 },
  pending: { fontFamily: Font.medium, color: c.accentText },
  review: {
    paddingHorizontal: 12,
    paddingVertical: 3,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 16,
    backgroundColor: c.accent,
    color: c.onAccent,
  },
  corner: { position: 'absolute', top: 8, right: 6 },
}));
