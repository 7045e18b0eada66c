/*
 * Gives Later its own name and adds nothing to the result.
 */
import { Later } from '../later/Later';

export const KelboCreateBusiness = () => <Later screen="KelboCreateBusiness" />;
