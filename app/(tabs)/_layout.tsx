export { TabLayout as default } from '@/areas/root/screens/tabs/TabLayout';
