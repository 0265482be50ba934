export interface ApiEndpoint {
  readonly method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE';
  /** Path from the server's origin; `:name` marks a placeholder. */
  readonly path: string;
}
