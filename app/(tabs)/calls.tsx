export { CallsScreen as default } from '@/components/calls/CallsScreen';
