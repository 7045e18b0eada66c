export { HomeScreen as default } from '@/areas/home/screens/HomeScreen';
