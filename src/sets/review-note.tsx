/*
 * Puts the given content in a card, below a short explanation if the service offers evaluation.
 */
import { type ReactNode } from 'react';

import { useServiceOffers } from '@/sync/service-offers';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Sets of the family's own are not evaluated, only their books are. */
export function ReviewNote({ children }: { children: ReactNode }) {
  const s = useStyles();
  const { familySet: t } = useStrings();
  const { evaluates } = useServiceOffers();
  // Without evaluation the card would hold nothing but the children, so it is left out when there
  // are none. The set's page passes false, for example, when fewer than two books are on the
  // shelf.
  if (!evaluates) return children && <Card>{children}</Card>;
  return (
    <Card>
      <Text accessibilityRole="header" style={s.title}>
        {t.noInsightTitle}
      </Text>
      <Text style={s.text}>{t.noInsightBody}</Text>
      {children}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  text: { marginTop: 4, fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
}));
