/** A page for developers. The condition keeps its code out of released versions of the app. */
export default process.env.EXPO_PUBLIC_DEV_PAGES === '1'
  ? // eslint-disable-next-line @typescript-eslint/no-require-imports
    require('@/ui/dev/store-page').StorePage
  : () => null;
