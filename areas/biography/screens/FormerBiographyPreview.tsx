import { Redirect } from 'expo-router';

/** For old links. */
export const FormerBiographyPreview = () => <Redirect href="/mirel-profile" />;
