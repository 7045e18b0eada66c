export { ServicesScreen as default } from '@/areas/modules/screens/ServicesScreen';
