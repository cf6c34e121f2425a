/*
 * Lists the ways to reach the makers, one row per channel, each with a button that copies the
 * value or opens a link. The channels and their actions come from channelsOf, so this sheet just
 * draws them and carries out the tap. The only thing that changes while it is open is which value
 * was copied last.
 */
import { Linking, Pressable, View } from 'react-native';

import { useCopied } from '@/family/invite/use-copied';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FitText } from '@/ui/fit-text';
import { MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { channelsOf, type Contact, type ContactKey, contactLink } from './contact';

interface ContactSheetProps {
  visible: boolean;
  onClose: () => void;
  contact: Contact | null;
}

/** Where the makers can be reached. */
export function ContactSheet({ visible, onClose, contact }: ContactSheetProps) {
  const strings = useStrings();
  const { settingsPage: t } = strings;
  const s = useStyles();
  const c = useColors();
  // Holds the key of a channel, not a flag, so that just the button of the copied row changes its
  // text.
  const { copied, copy } = useCopied<ContactKey>();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: strings.gotIt, icon: 'check', onPress: onClose }}
    >
      <SheetTitle style={s.title}>{t.contactRow}</SheetTitle>
      <RowGroup>
        {channelsOf(contact).map(({ key, icon, action, value }) => {
          // Opens the link right away: browsers open another app only in direct answer to a tap.
          const act = () => {
            // Copying needs the key as well as the value, to mark the right row. Opening a link
            // can fail, for example when no app handles it; the rejection is swallowed, so the tap
            // then has no visible effect.
            if (action === 'copy') copy(key, value);
            else Linking.openURL(contactLink(action, value)).catch(() => undefined);
          };
          // Affects the look alone: a call button gets the dark fill and light label, while its
          // tap takes the same path as other links.
          const isCall = action === 'call';
          return (
            <View key={key} style={s.row}>
              <View style={s.tile}>
                <MIcon name={icon} size={20} color={c.tintInk} />
              </View>
              <View style={s.texts}>
                <Text style={s.label}>{t.contactLabel[key]}</Text>
                <FitText selectable size={15} least={0.7} style={s.value}>
                  {value}
                </FitText>
              </View>
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${t.contactAction[action]} ${value}`}
                hitSlop={8}
                onPress={act}
                style={[s.pill, isCall && s.call]}
              >
                <Text style={[s.pillLabel, isCall && s.callLabel]}>
                  {copied === key ? t.contactCopied : t.contactAction[action]}
                </Text>
              </Pressable>
            </View>
          );
        })}
      </RowGroup>
    </BottomSheet>
  );
}

/**
 * The button is at least 36 high, and its hitSlop of 8 on each side makes the touch area at least
 * 36 + 16 = 52. The value style sets no font size because FitText receives the size as a prop.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 14 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  tile: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 2 },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  value: { fontFamily: Font.medium, lineHeight: 21, color: c.ink },
  pill: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  call: { backgroundColor: c.ink },
  pillLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.tintInk },
  callLabel: { color: c.onInk },
}));
