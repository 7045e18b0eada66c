import { Later } from '@/navigation/later/Later';

export const Mirel = () => <Later screen="Mirel" />;
