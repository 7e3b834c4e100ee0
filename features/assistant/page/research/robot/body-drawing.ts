// Draws the robot as it stands.

import { ARMS, LEGS, type LimbId } from './body-plan.ts';
import { type LimbPose, type RobotState, solveLimbPose } from './body-state.ts';

export interface RobotColours {
  ink: string;
  surface: string;
  shadow: string;
}

export function drawRobot(
  context: CanvasRenderingContext2D,
  robot: RobotState,
  { ink, surface, shadow }: RobotColours,
): void {
  const { spec, pos, z } = robot;
  const { L } = spec;
  // Each pose is solved once, so that a limb and its shadow come from the same points. The map
  // keeps legs before arms.
  const poses = new Map([...LEGS, ...ARMS].map((id) => [id, solveLimbPose(robot, id)]));
  const isLifted = (id: LimbId) => robot.limbs[id].lift > 0;
  const drawLimb = (id: LimbId) => {
    const pose = poses.get(id)!;
    context.globalAlpha = isLifted(id) ? 0.55 : 1;
    strokeLimb(context, pose);
    for (const joint of [pose.root, pose.knee]) fillDisc(context, joint, spec.jointRadius);
  };

  context.save();
  Object.assign(context, { lineWidth: spec.stroke, lineCap: 'round', lineJoin: 'round' });
  context.fillStyle = context.strokeStyle = shadow;
  // The higher the body, the smaller and fainter its shadow: at z = 1 size is 0.7, which gives an
  // alpha of 0.245 and a width radius of 0.77 L.
  if (z > 0) {
    const size = 1 - 0.3 * z;
    context.globalAlpha = 0.35 * size;
    context.beginPath();
    context.ellipse(pos.x, pos.y, 1.1 * L * size, 0.6 * L * size, 0, 0, 2 * Math.PI);
    context.fill();
  }
  for (const [id, pose] of poses) {
    const { lift } = robot.limbs[id];
    if (lift === 0) continue;
    context.globalAlpha = 0.35 * lift;
    strokeLimb(context, pose, 0.08 * L * lift);
  }

  // Canvas y grows downwards, so this raises the robot, by 1.2 L at the top of a jump. The shadows
  // are drawn before it and stay on the ground.
  context.translate(0, -1.2 * L * z);
  context.fillStyle = context.strokeStyle = ink;
  // Standing legs go first, so that lifted ones pass over them.
  for (const id of LEGS) if (!isLifted(id)) drawLimb(id);
  for (const id of LEGS) if (isLifted(id)) drawLimb(id);
  // drawLimb leaves its own alpha behind, and a lifted last leg would make the body see-through.
  context.globalAlpha = 1;
  inOwnFrame(context, robot, () => drawBody(context, robot, surface));
  for (const id of ARMS) drawLimb(id);
  context.globalAlpha = 1;
  inOwnFrame(context, robot, () => drawSensor(context, robot));
  context.restore();
}

function strokeLimb(
  context: CanvasRenderingContext2D,
  { root, knee, tip }: LimbPose,
  lower = 0,
): void {
  context.beginPath();
  // The first lineTo of an empty path only sets its starting point, so no moveTo is needed.
  for (const { x, y } of [root, knee, tip]) context.lineTo(x, y + lower);
  context.stroke();
}

function fillDisc(
  context: CanvasRenderingContext2D,
  { x, y }: { x: number; y: number },
  radius: number,
): void {
  context.beginPath();
  context.arc(x, y, radius, 0, 2 * Math.PI);
  context.fill();
}

/** With x straight ahead, and a little larger in a jump. */
function inOwnFrame(
  context: CanvasRenderingContext2D,
  { pos, heading, z }: RobotState,
  draw: () => void,
): void {
  // The save also contains the surface fill that drawBody sets; without the restore the arm joints
  // and the sensor would lose their ink.
  context.save();
  context.translate(pos.x, pos.y);
  context.rotate(heading);
  context.scale(1 + 0.12 * z, 1 + 0.12 * z);
  draw();
  context.restore();
}

function drawBody(context: CanvasRenderingContext2D, { spec }: RobotState, surface: string): void {
  const { trunk, head } = spec.body;
  const left = trunk.x - trunk.length / 2;
  context.fillStyle = surface;
  context.beginPath();
  context.roundRect(left, -trunk.width / 2, trunk.length, trunk.width, trunk.width / 2);
  context.fill();
  context.stroke();
  context.beginPath();
  for (let corner = 0; corner < 6; corner++) {
    // Corners are 60 degrees apart, and corner 0 points straight ahead.
    const angle = (corner * Math.PI) / 3;
    context.lineTo(head.x + head.radius * Math.cos(angle), head.radius * Math.sin(angle));
  }
  context.closePath();
  context.fill();
  context.stroke();
}

/** A ring widens around it as it fades. */
function drawSensor(context: CanvasRenderingContext2D, { spec, sensor: pulse }: RobotState): void {
  const { radius, x } = spec.body.sensor;
  fillDisc(context, { x, y: 0 }, radius);
  if (pulse === 0) return;
  context.globalAlpha = pulse;
  context.beginPath();
  // The ring starts 0.14 L outside the sensor at pulse 1 and nears 0.28 L as the pulse runs out.
  context.arc(x, 0, radius + 0.14 * spec.L * (2 - pulse), 0, 2 * Math.PI);
  context.stroke();
}
