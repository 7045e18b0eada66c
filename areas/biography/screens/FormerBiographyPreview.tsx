import { Redirect } from 'expo-router';

/** Older links lead here. */
export const FormerBiographyPreview = () => <Redirect href="/mirel-profile" />;
