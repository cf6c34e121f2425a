/*
 * Shows an information sheet with the logo, the app's name and version, and below them the filing
 * numbers that exist. It holds no state: the version and the app's number come from constants, the
 * language model's entry from the caller. Both the button and the sheet's own closing call
 * onClose.
 */
import { View } from 'react-native';

import { type AuthConfig } from '@/api/wire/auth';
import { APP_FILING_NO } from '@/constants/edition';
import { appVersion, buildNumber } from '@/platform/device';
import { BottomSheet } from '@/ui/bottom-sheet';
import { BrandLogo } from '@/ui/brand';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { PageSection } from '@/ui/rows/sheet-page';

interface AppInfoSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * Comes from the auth configuration and may be empty, in which case its row is left out. When
   * present, it supplies the model's name and its number.
   */
  aiFiling: AuthConfig['ai_filing'];
}

/**
 * Shows the app's version and, if there are any, the numbers under which the authorities have
 * registered the app and its language model.
 */
export function AppInfoSheet({ visible, onClose, aiFiling }: AppInfoSheetProps) {
  const strings = useStrings();
  const { settingsPage: t } = strings;
  const s = useStyles();
  // The filing section appears if either number exists, and each row then checks its own. With
  // just the app's number, the heading and one row are drawn; with neither, the heading goes too.
  // The double negation hands React a plain boolean instead of a string or object. A build number
  // that is missing or 0 is passed on as null. The filing numbers are selectable so that they can
  // be copied.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: strings.gotIt, icon: 'check', onPress: onClose }}
    >
      <View style={s.head}>
        <BrandLogo style={s.logo} />
        <Text accessibilityRole="header" style={s.name}>
          {t.appName}
        </Text>
        <Text style={s.version}>
          {t.versionLine(appVersion, buildNumber ? String(buildNumber) : null)}
        </Text>
      </View>
      {(!!APP_FILING_NO || !!aiFiling) && (
        <>
          <PageSection>{t.filingGroup}</PageSection>
          <RowGroup>
            {!!APP_FILING_NO && (
              <View style={s.row}>
                <Text style={s.label}>{t.appFilingRow}</Text>
                <Text selectable style={s.value}>
                  {APP_FILING_NO}
                </Text>
              </View>
            )}
            {!!aiFiling && (
              <View style={s.row}>
                <Text style={s.label}>{t.aiFilingRow}</Text>
                <Text style={s.value}>{aiFiling.model}</Text>
                <Text selectable style={s.number}>{`${t.aiFilingNo} ${aiFiling.no}`}</Text>
              </View>
            )}
          </RowGroup>
        </>
      )}
    </BottomSheet>
  );
}

/**
 * Version and number use tabular figures, which give the digits equal width.
 */
const useStyles = themedStyles((c) => ({
  head: { alignItems: 'center', gap: 4, paddingVertical: 10 },
  logo: { width: 72, height: 72, marginBottom: 8, borderRadius: 17 },
  name: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  version: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
  row: { gap: 2, padding: 15 },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  value: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  number: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
}));
