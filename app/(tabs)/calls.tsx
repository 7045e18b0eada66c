export { CallsScreen as default } from '@/areas/calls/screens/CallsScreen';
