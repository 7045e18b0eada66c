export { FeatureReturnRoute as default } from '@/areas/modules/screens/FeatureReturnRoute';
