export { ServicesScreen as default } from '@/components/services/ServicesScreen';
