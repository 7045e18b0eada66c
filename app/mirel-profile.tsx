export { MirelProfile as default } from '@/areas/biography/screens/MirelProfile';
