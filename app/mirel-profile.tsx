export { MirelProfile as default } from '@/components/biography/MirelProfile';
