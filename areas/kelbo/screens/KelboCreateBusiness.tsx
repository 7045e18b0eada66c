import { Later } from '@/navigation/later/Later';

export const KelboCreateBusiness = () => <Later screen="KelboCreateBusiness" />;
