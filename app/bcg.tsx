export { BcgNativeEditor as default } from '@/components/cards/BcgNativeEditor';
