export { Mirel as default } from '@/components/biography/Mirel';
