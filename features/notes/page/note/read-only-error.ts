// What a published site cannot do says which part of the application it would need.

export class ReadOnlyError extends Error {
  override readonly name = 'ReadOnlyError';
  readonly code = 'read-only';
  readonly hint = 'Ce site Orvane est publié en lecture seule.';
  readonly method: string;

  constructor(method: string) {
    super(`read-only: ${method}`);
    this.method = method;
  }
}
