export { KelboCreateBusiness as default } from '@/components/kelbo/KelboCreateBusiness';
