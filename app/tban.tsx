export { TbanScreen as default } from '@/components/settings/TbanScreen';
