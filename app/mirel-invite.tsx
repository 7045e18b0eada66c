export { MirelInvite as default } from '@/areas/biography/screens/MirelInvite';
