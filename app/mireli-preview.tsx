export { FormerBiographyPreview as default } from '@/components/biography/FormerBiographyPreview';
