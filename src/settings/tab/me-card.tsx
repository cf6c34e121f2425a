/*
 * Draws the user's card: photo, name and account at the top with a button to /account beside them,
 * and below a block about the family that opens /family. What it shows comes from the info object,
 * and presses on the photo and the name go back to the parent through callbacks, so nothing is
 * saved here. The one state it holds is the measured width of the name's column. That width goes
 * from onLayout through setRoom into nameSize, which picks the font size for the next render.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, Pressable, useWindowDimensions, View } from 'react-native';

import { type FamilyInfo } from '@/family/info/use-family-info';
import { memberInitial } from '@/family/info/member-name';
import { roleTitle } from '@/family/info/who-may';
import { Avatar } from '@/ui/avatar';
import { CardSkeleton } from '@/ui/card-skeleton';
import { boldSizeToFit } from '@/ui/fit-text';
import { IconChevronRight, IconStar } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, LIGHT, Radius, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Limits the faces, not the count: with 6 active members FamilyBlock draws 4 avatars, and the
 * caption still gets 6.
 */
const FACES = 4;

/** Lets an e-mail address that is too long for one line break before its @ and its dots. */
const inParts = (address: string) => address.replace(/[@.]/g, '\u200b$&');

/**
 * The largest font size of the name. The style s.name sets no size of its own, so the one from
 * nameSize is what counts.
 */
const NAME_SIZE = 18;
/**
 * The width that the edit icon takes from the name: 15 for the icon and 6 for the gap of nameRow.
 * Change it together with them, or nameSize reckons with the wrong room.
 */
const PEN = 21;

/** Makes a name smaller if its longest word doesn't fit on one line with the edit icon. */
const nameSize = (name: string, room: number) =>
  Math.min(
    ...name
      .replace(/[\s\-\u4e00-\u9fff]|(?=[@.])/g, '$&\n')
      .trim()
      .split(/\n+/)
      .map((word) => boldSizeToFit(word, room - PEN, NAME_SIZE, 0.7)),
  );

interface MeCardProps {
  info: FamilyInfo;
  avatarBusy: boolean;
  /**
   * Can't be called while info.me is missing or avatarBusy is set, as the photo button is disabled
   * then.
   */
  onAvatar: () => void;
  /**
   * Needs info.me too, but doesn't wait for avatarBusy.
   */
  onName: () => void;
}

/** The user, as the family sees them, and the family below. */
export function MeCard({ info, avatarBusy, onAvatar, onName }: MeCardProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const { me } = info;
  // Under 360 the pill keeps its lock and drops its label, which leaves more room for the name.
  // Its accessibility label stays.
  const isNarrow = useWindowDimensions().width < 360;
  // The width of the name's column, known once onLayout has run. Infinity until then means no
  // limit, and it is still Infinity after nameSize has taken PEN off.
  const [room, setRoom] = useState(Infinity);
  // Until the service has answered, the user's phone number or e-mail comes from the list of
  // members that the phone remembers.
  const account = info.phone || info.email || me?.phone || me?.email || '';
  const name = me?.display_name || account;
  return (
    <View style={s.card}>
      <View style={s.head}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={me?.avatar_url ? t.avatarChange : t.avatarSet}
          disabled={!me || avatarBusy}
          onPress={onAvatar}
        >
          <Avatar name={name} photo={me?.avatar_url} size={56} selected />
          <View style={s.camera}>
            {avatarBusy ? (
              <ActivityIndicator size={12} color={LIGHT.ink} />
            ) : (
              <MIcon name="photoCamera" size={13} color={LIGHT.ink} />
            )}
          </View>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.displayNameRow} ${name}`}
          disabled={!me}
          onPress={onName}
          onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
          style={s.texts}
        >
          <View style={s.nameRow}>
            <Text numberOfLines={3} style={[s.name, { fontSize: nameSize(name, room) }]}>
              {me?.display_name || inParts(account)}
            </Text>
            {!!me && <MIcon name="edit" size={15} color={whiteA(0.6)} />}
          </View>
          {!!account && account !== name && <Text style={s.account}>{inParts(account)}</Text>}
        </Pressable>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.accountTitle}
          hitSlop={8}
          onPress={() => router.push('/account')}
          style={s.pill}
        >
          <MIcon name="lock" size={14} color={WHITE} />
          {!isNarrow && <Text style={s.pillLabel}>{t.accountPill}</Text>}
        </Pressable>
      </View>
      <FamilyBlock info={info} />
    </View>
  );
}

/**
 * The block is one button, so the faces and the badges in it have no handlers of their own. The
 * user's own avatar is marked as selected only while it has no photo.
 */
function FamilyBlock({ info }: { info: FamilyInfo }) {
  const strings = useStrings();
  const { settingsPage: t, familyPage } = strings;
  const s = useStyles();
  const { accent } = useColors();
  const { view, me, activeMembers, families } = info;
  // Skeletons stand in for the name and the caption only during a load with nothing to show yet. A
  // later load keeps the known family on screen. With no view and no load running, the fallback
  // name and the offline caption appear instead.
  const isAwaited = !view && info.fetching;
  return (
    <Pressable accessibilityRole="button" onPress={() => router.push('/family')} style={s.family}>
      <View style={s.row}>
        <MIcon name="home" size={18} color={whiteA(0.72)} />
        {isAwaited ? (
          <CardSkeleton height={16} style={s.nameBar} />
        ) : (
          <Text numberOfLines={1} style={s.familyName}>
            {view?.name || t.familyFallbackName}
          </Text>
        )}
        {families.length > 1 && (
          <Text style={s.quiet}>{familyPage.familyCountBadge(families.length)}</Text>
        )}
        {info.iAmManager && me && (
          <View style={s.role}>
            <IconStar size={11} color={accent} />
            <Text style={s.roleLabel}>{roleTitle(me, strings)}</Text>
          </View>
        )}
      </View>
      <View style={s.row}>
        {activeMembers.slice(0, FACES).map((member) => (
          <Avatar
            key={member.id}
            name={memberInitial(member)}
            photo={member.avatar_url}
            size={28}
            selected={member.id === me?.id && !member.avatar_url}
          />
        ))}
        {isAwaited ? (
          <CardSkeleton height={12} style={s.captionBar} />
        ) : (
          <Text style={[s.quiet, s.caption]}>
            {view ? t.familyCaption(activeMembers.length, 0) : t.inviteOffline}
          </Text>
        )}
      </View>
      <View style={s.row}>
        <Text style={[s.quiet, s.caption]}>{t.familyCardFooter}</Text>
        <IconChevronRight size={15} color={whiteA(0.6)} />
      </View>
    </Pressable>
  );
}

/**
 * The flex: 1 of texts matters for the measuring: onLayout then reports the space left between
 * photo and pill, not the width of the name itself. Otherwise a smaller name could shrink the very
 * box that its size is worked out from.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: { borderRadius: Radius.cardLg, backgroundColor: c.feature, ...shadows.feature },
  head: { flexDirection: 'row', alignItems: 'center', gap: 13, padding: 18 },
  camera: {
    position: 'absolute',
    right: -3,
    bottom: -3,
    width: 23,
    height: 23,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: WHITE,
  },
  texts: { flex: 1, gap: 3 },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, minWidth: 0, fontFamily: Font.bold, lineHeight: 25, color: WHITE },
  account: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: whiteA(0.62) },
  pill: {
    minHeight: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.14),
  },
  pillLabel: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: WHITE },
  family: {
    gap: 12,
    marginHorizontal: 10,
    marginBottom: 10,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: whiteA(0.08),
  },
  row: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  familyName: {
    flex: 1,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: WHITE,
  },
  nameBar: { flex: 1, maxWidth: 130, borderRadius: 8 },
  captionBar: { width: 150, borderRadius: 6 },
  role: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.12),
  },
  roleLabel: { fontFamily: Font.medium, fontSize: 11, lineHeight: 16, color: WHITE },
  quiet: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: whiteA(0.62) },
  caption: { flex: 1 },
}));
