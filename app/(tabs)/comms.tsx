export { CommsScreen as default } from '@/components/comms/CommsScreen';
