export { redirectSystemPath } from '@/areas/root/nativeIntent';
