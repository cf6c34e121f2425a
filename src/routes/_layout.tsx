export { CrashPage as ErrorBoundary } from '@/shell/crash-page';
export { RootLayout as default } from '@/shell/root-layout';
export { PageLoading as SuspenseFallback } from '@/ui/page-loading';
