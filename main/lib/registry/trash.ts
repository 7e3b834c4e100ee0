// The system's trash, which the desktop layer does not offer yet: a deletion fails until it does.

export async function moveToTrash(_path: string): Promise<void> {
  throw new Error('no system trash yet');
}
