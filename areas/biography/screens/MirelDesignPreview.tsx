import { Later } from '@/navigation/later/Later';

export const MirelDesignPreview = () => <Later screen="MirelDesignPreview" />;
