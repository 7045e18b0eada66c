import { Later } from '@/navigation/later/Later';

export const BcgNativeEditor = () => <Later screen="BcgNativeEditor" />;
