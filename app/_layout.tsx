export { RootLayout as default } from '@/areas/root/screens/RootLayout';
