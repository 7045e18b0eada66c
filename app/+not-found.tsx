import { Redirect } from 'expo-router';

/** A link to something that isn't there opens the app. */
export default function NotFound() {
  return <Redirect href="/" />;
}
