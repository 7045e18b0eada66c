export { CofraFundingReturn as default } from '@/components/services/CofraFundingReturn';
