export { InAppScreen as default } from '@/areas/settings/screens/InAppScreen';
