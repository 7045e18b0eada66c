export { InAppScreen as default } from '@/components/settings/InAppScreen';
