export { CameraPage as default } from '@/ui/dev/camera-page';
