import { View } from 'react-native';

import { setNamePublic } from '@/api/account';
import { errorText } from '@/api/errors';
import { patchPeekedMe } from '@/api/kept-me';
import { fetchMe } from '@/api/session';
import { notify } from '@/capsule';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { Switch } from '@/ui/switch';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { patchCachedNamePublic } from '../contribution-badges/page-cache';

interface NameCardProps {
  isPublic: boolean;
  /** What other parents would see. */
  nickname: string;
  onChange: (isPublic: boolean) => void;
}

/** Whether other families see who has helped with a book. */
export function NameCard({ isPublic, nickname, onChange }: NameCardProps) {
  const s = useStyles();
  const { contrib, settingsPage: t } = useStrings();
  // Whoever has left the page is told of a failure too: others might see the name.
  const change = async (next: boolean) => {
    const step = scopeGuard();
    onChange(next);
    try {
      await step(setNamePublic(next));
      patchPeekedMe((me) => ({ ...me, name_public: next }));
      await patchCachedNamePublic(next);
    } catch (error) {
      if (error instanceof ScopeLeft) return;
      onChange(!next);
      notify(errorText(error), { tone: 'error' });
      // Only the answer may have been lost: then the name is to be seen, or hidden, all the same.
      step(fetchMe()).then(
        ({ name_public }) => onChange(name_public),
        () => undefined,
      );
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
