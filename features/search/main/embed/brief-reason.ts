// Why a model failed, fit for a log and a status: further lines and paths tell of this machine.

export function briefReason(error: unknown): string {
  const [line = ''] = String((error as Error)?.message ?? '').split('\n');
  const place = /(?:[a-z]:)?[\\/][^\s'":]*[\\/][^'":\n]*/gi;
  return line.replace(place, '…').slice(0, 300) || 'embedding impossible';
}
