export { KelboCreateBusiness as default } from '@/areas/kelbo/screens/KelboCreateBusiness';
