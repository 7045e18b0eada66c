export { Mirel as default } from '@/areas/biography/screens/Mirel';
