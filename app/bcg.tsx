export { BcgNativeEditor as default } from '@/areas/cards/screens/BcgNativeEditor';
