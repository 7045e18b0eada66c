export { FeatureReturnRoute as default } from '@/components/services/FeatureReturnRoute';
