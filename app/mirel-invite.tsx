export { MirelInvite as default } from '@/components/biography/MirelInvite';
