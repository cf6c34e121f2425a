import { View } from 'react-native';

import { setNamePublic } from '@/api/account';
import { errorText } from '@/api/errors';
import { fetchMe } from '@/api/session';
import { notify } from '@/capsule';
import { useAnswered } from '@/lib/answered';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { patchCachedNamePublic } from '../contribution-badges/page-cache';
import { nameShown } from './name-shown';

interface NameCardProps {
  /** The name that other parents would see. */
  nickname: string;
}

/** Lets the user choose whether other families see who has helped with a book. */
export function NameCard({ nickname }: NameCardProps) {
  const s = useStyles();
  const { contrib, settingsPage: t } = useStrings();
  const isPublic = !!useAnswered(nameShown)?.name_public;
  // A failure is also told to a user who has left the page, since other families might see the
  // name.
  const change = async (name_public: boolean) => {
    const step = scopeGuard();
    try {
      await nameShown.choose(
        () => ({ name_public }),
        () => setNamePublic(name_public),
      );
      await patchCachedNamePublic(name_public);
    } catch (error) {
      if (error instanceof ScopeLeft) return;
      notify(errorText(error), { tone: 'error' });
      // The service may have made the change, and only its answer was lost. So ask what holds now.
      step(fetchMe()).then(nameShown.ask(), () => undefined);
    }
  };
  return (
    <View style={s.card}>
      <View style={s.texts}>
        <Text style={s.title}>{t.namePublicRow}</Text>
        <Text style={s.sub}>
          {isPublic && nickname ? contrib.namePublicSub(nickname) : t.namePublicSub}
        </Text>
      </View>
      <Switch
        accessibilityLabel={t.namePublicRow}
        value={isPublic}
        onValueChange={(next) => void change(next)}
      />
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
