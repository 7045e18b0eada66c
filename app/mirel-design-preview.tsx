export { MirelDesignPreview as default } from '@/components/biography/MirelDesignPreview';
