export { MirelDesignPreview as default } from '@/areas/biography/screens/MirelDesignPreview';
