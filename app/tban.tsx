export { TbanScreen as default } from '@/areas/settings/screens/TbanScreen';
