/** What a login yields. It lives in memory only; see `OAuth` for what outlives the application. */
export interface OAuthResult {
  accessToken: string;
  instanceURL: string;
  refreshToken: string;
  userId: string;
}
