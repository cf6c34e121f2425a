/*
 * Builds a short settings page from a card with the child and the family's name, the language row
 * and the closing rows. It loads nothing itself: `info` and `data` come from the parent, and a tap
 * on the app info goes back through `onAppInfo`.
 */
import { View } from 'react-native';

import { type FamilyInfo } from '@/family/info/use-family-info';
import { Avatar } from '@/ui/avatar';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ChildAboutGroup, Group, LanguageRow } from './groups';
import { type SettingsData } from './use-settings-data';

interface ChildDevicePageProps {
  /**
   * Its `view` can be missing; the line with the family's name is then left out.
   */
  info: FamilyInfo;
  data: SettingsData;
  onAppInfo: () => void;
}

/** The settings tab on a child's own device. */
export function ChildDevicePage({ info, data, onAppInfo }: ChildDevicePageProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  // Uses the first entry of the list. With an empty list this is undefined, so the name falls back
  // to an empty string and the avatar gets no photo.
  const child = data.children[0];
  return (
    <>
      <View style={s.card}>
        <Avatar name={child?.name ?? ''} photo={child?.avatar_url} size={52} />
        <View style={s.texts}>
          <Text numberOfLines={1} style={s.title}>
            {t.childDeviceTitle(child?.name ?? '')}
          </Text>
          {!!info.view?.name && <Text style={s.sub}>{info.view.name}</Text>}
        </View>
      </View>
      <Group title={t.general}>
        <LanguageRow data={data} />
      </Group>
      <ChildAboutGroup onAppInfo={onAppInfo} />
    </>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
