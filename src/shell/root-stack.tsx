import { type NativeStackNavigationOptions, Stack } from 'expo-router';
import { type ReactElement } from 'react';

import { notePageBack, notePageLeft } from '@/platform/own-focus';
import { PAGE_RESTS } from '@/platform/stack-events';
import { dropSamePageBelow, type StackNavigation } from '@/ui/navigation';
import { isSheetPage, SHEET_PAGES } from '@/ui/sheet-pages';
import { useColors } from '@/ui/theme';

import { BehindInbox, InboxSlot } from './inbox/inbox-slot';

type Look = NativeStackNavigationOptions;

const card: Look = {};
const rise: Look = { animation: 'slide_from_bottom', gestureEnabled: false };
const sheet: Look = {
  presentation: 'transparentModal',
  animation: 'none',
  gestureEnabled: false,
  contentStyle: { backgroundColor: 'transparent' },
};
const instant: Look = { animation: 'none' };
const fixed: Look = { gestureEnabled: false };

/** How the pages come in. A route that is not listed comes as a card too. */
const looks = (isBooting: boolean): Record<string, Look> => ({
  login: isBooting ? instant : card,
  'kid-entry': isBooting ? instant : card,
  'child-setup': instant,
  '(tabs)': card,
  scan: rise,
  'scan-away': rise,
  'scan-box': rise,
  'coread/[id]': rise,
  ...Object.fromEntries(SHEET_PAGES.map((name) => [name, sheet])),
  welcome: fixed,
  'child-ready': fixed,
});

/** Whether a sheet's page lies somewhere below the page with this key. */
function isOverSheet(routes: { name: string; key: string }[], key: string): boolean {
  const lowest = routes.findIndex(isSheetPage);
  return lowest >= 0 && routes.findIndex((route) => route.key === key) > lowest;
}

interface PageLayout {
  children: ReactElement;
  route: { key: string };
  options: Look;
  navigation: { setOptions: (options: Look) => void };
}

/** Every page can have the inbox over it. */
const pageWithInbox = ({ children, route, options, navigation }: PageLayout) => (
  <>
    <BehindInbox routeKey={route.key}>{children}</BehindInbox>
    <InboxSlot
      routeKey={route.key}
      gestureEnabled={options.gestureEnabled}
      setGestureEnabled={(gestureEnabled) => navigation.setOptions({ gestureEnabled })}
    />
  </>
);

/** `isBooting`: the boot cover still hides the first page. */
export function RootStack({ isBooting }: { isBooting: boolean }) {
  const { ground } = useColors();
  return (
    <Stack
      screenOptions={({ navigation, route }) => ({
        headerShown: false,
        contentStyle: { backgroundColor: ground },
        // An iPhone would show the camera over the bookcases, for instance, as a card that leaves
        // the top of the screen free.
        ...(isOverSheet(navigation.getState().routes, route.key) && {
          presentation: 'fullScreenModal',
        }),
      })}
      screenLayout={pageWithInbox}
      screenListeners={({ navigation, route }) => ({
        blur: () => notePageLeft(route.key),
        [PAGE_RESTS]: ({ data }: { data?: { closing?: boolean } }) => {
          if (data?.closing) return;
          notePageBack(route.key);
          dropSamePageBelow(navigation as StackNavigation, route.key);
        },
      })}
    >
      {Object.entries(looks(isBooting)).map(([name, options]) => (
        <Stack.Screen key={name} name={name} options={options} />
      ))}
    </Stack>
  );
}
