export { ScanBoxScreen as default } from '@/scan/box/scan-box-screen';
