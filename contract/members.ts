// How channels, push events and the members of the bridge object are typed.

/** What a page sends on a channel is unknown until the handler has looked at it. */
export type Unchecked<Args extends readonly unknown[]> = { [K in keyof Args]: unknown };

type Call = (...args: never[]) => unknown;

/** A member that sends one request: its arguments go out as they are, unless `reshape` says so. */
export interface RequestMember<C extends Call = Call> {
  readonly channel: string;
  /** The last argument on the channel is a WriteContext. */
  readonly writes: boolean;
  readonly reshape?: (...args: Parameters<C>) => unknown[];
  /** Only our own pages know it: whoever lists the members of the object does not meet it. */
  readonly unlisted?: true;
  /** Only a type: what callers pass and get. */
  readonly call?: C;
}

/** A member that subscribes to a push event. */
export interface EventMember<Payload = unknown> {
  readonly event: string;
  /** The callback gets no argument, whatever the event carries. */
  readonly bare: boolean;
  /** The last event is kept for those who subscribe late. */
  readonly buffered: boolean;
  readonly unlisted?: true;
  /** A line for the page's console, written before the callback is called. */
  describe?(payload: Payload): string;
  /** Only a type: what the callback receives. */
  readonly payload?: Payload;
}

/** A value or function that the bridge script serves itself. */
export interface LocalMember<Value = unknown> {
  readonly local: (system: BridgeSystem) => Value;
}

/** What the bridge script knows without asking the main process. */
export interface BridgeSystem {
  readonly platform: string;
  setZoomFactor(factor: number): void;
}

export type BridgeMember = RequestMember | EventMember | LocalMember;

export interface BridgeTable {
  readonly [name: string]: BridgeMember | BridgeTable;
}

/** The object that pages see, worked out from the table that describes it. */
export type BridgeOf<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends LocalMember<infer Value>
    ? Value
    : Table[Name] extends EventMember<infer Payload>
      ? (callback: (payload: Payload) => void) => () => void
      : Table[Name] extends RequestMember<infer C>
        ? (...args: Parameters<C>) => Promise<Awaited<ReturnType<C>>>
        : BridgeOf<Table[Name]>;
};
