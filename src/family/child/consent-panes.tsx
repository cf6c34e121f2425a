/*
 * Shows the text of the two consents, one for a child's profile and one for a child's device,
 * through one shared layout. The panes hold no buttons and record no answer: agreeing and
 * declining belong to the sheet around them. Their only action is the link that opens the rules.
 */
import { View } from 'react-native';

import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { DARK, Font, themedStyles, WHITE, whiteA } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useLegalPages } from '@/ui/use-legal-pages';
import { useStrings } from '@/ui/use-strings';

/** What a guardian agrees to before the family's first child profile. */
export function ChildProfileConsentPane({ dark = false }: { dark?: boolean }) {
  // Takes `dark` because a profile can also be added over a dark screen. The device consent has no
  // such prop and keeps the light colours.
  const { settingsPage: t } = useStrings();
  return (
    <ConsentText
      title={t.childProfileConsentTitle}
      lead={t.childProfileConsentLead}
      points={t.childProfileConsentPoints}
      firstIsBold
      dark={dark}
    />
  );
}

/** What a guardian agrees to before a child gets a device of its own. */
export function ChildConsentPane({ childName }: { childName: string }) {
  const { settingsPage: t } = useStrings();
  return (
    <ConsentText
      title={t.childConsentTitle(childName)}
      lead={t.childConsentLead}
      points={t.childConsentPoints}
    />
  );
}

interface ConsentTextProps {
  title: string;
  lead: string;
  /**
   * Each text is also the React key of its row, so no two points may be the same.
   */
  points: readonly string[];
  firstIsBold?: boolean;
  dark?: boolean;
}

function ConsentText({ title, lead, points, firstIsBold, dark = false }: ConsentTextProps) {
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const toast = useToast();
  const openLegal = useLegalPages();
  // A page that reports it didn't open and a call that fails end in the same message, so a press
  // on the link is never left without a response.
  const openRules = async () => {
    const opened = await openLegal('childRules').catch(() => false);
    if (!opened) toast.show(t.legalOpenFail, 'error');
  };
  // False on a light screen, which React Native skips in a style array.
  const quiet = dark && s.quietOnDark;
  return (
    <View style={s.pane}>
      <SheetTitle dark={dark}>{title}</SheetTitle>
      <Text style={[s.text, quiet]}>{lead}</Text>
      {points.map((point, at) => {
        // Without firstIsBold this is undefined for each point, and the bold styles drop out.
        const bold = firstIsBold && at === 0;
        return (
          <View key={point} style={s.point}>
            <Text style={[s.text, quiet]}>•</Text>
            <Text style={[s.text, s.body, quiet, bold && s.bold, bold && dark && s.onDark]}>
              {point}
            </Text>
          </View>
        );
      })}
      <Text style={[s.text, quiet]}>
        {t.childConsentLinkPrefix}
        <Text
          accessibilityRole="link"
          onPress={() => void openRules()}
          style={[s.link, dark && s.linkOnDark]}
        >
          {t.childConsentLink}
        </Text>
      </Text>
    </View>
  );
}

/**
 * Order matters for a bold point on dark: quietOnDark dims it, bold sets the ink colour, and
 * onDark comes last to make it white.
 */
const useStyles = themedStyles((c) => ({
  pane: { gap: 12 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 22, color: c.ink2 },
  point: { flexDirection: 'row', gap: 9 },
  body: { flex: 1 },
  bold: { fontFamily: Font.semibold, color: c.ink },
  onDark: { color: WHITE },
  quietOnDark: { color: whiteA(0.72) },
  link: { fontFamily: Font.medium, color: c.accentText },
  linkOnDark: { color: DARK.accentText },
}));
