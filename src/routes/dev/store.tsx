/** A release leaves the page out of its bundle. */
export default process.env.EXPO_PUBLIC_DEV_PAGES === '1'
  ? // eslint-disable-next-line @typescript-eslint/no-require-imports
    require('@/ui/dev/store-page').StorePage
  : () => null;
