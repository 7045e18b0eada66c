export { FormerBiographyPreview as default } from '@/areas/biography/screens/FormerBiographyPreview';
