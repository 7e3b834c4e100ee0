// Who changes the vault, through what, and what the user approved: every change carries this.

export interface WriteContext {
  /** `user`, `kivo` (the assistant), `system`, or `job:` and a name. */
  actor: string;
  /** The surface, feature or job that asks: `editor`, `folder-tree`, `vault-scaffold` … */
  tool: string;
  role?: 'thought' | 'resource' | 'work' | 'system';
  origin?: 'human' | 'ai' | 'mixed';
  /** The assistant's proposal that this change carries out. */
  proposalId?: string;
  reason?: string;
  /** A path, a folder that covers all below it, or `.` for the whole vault. Absent: nothing. */
  approvedPaths?: readonly string[];
  /** True records that the user confirmed this very action. */
  confirmed?: boolean;
}
