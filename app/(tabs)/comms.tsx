export { CommsScreen as default } from '@/areas/root/screens/comms/CommsScreen';
