export { CofraFundingReturn as default } from '@/areas/modules/screens/CofraFundingReturn';
