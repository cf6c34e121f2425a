export { CrashPage as ErrorBoundary } from '@/shell/crash-page';
export { RootLayout as default } from '@/shell/root-layout';
